-- What the main interface asks of the scripts.
LuaGlobal.AutoUseSkillClickTick = 300
LuaGlobal.MultiHPZeroImageID = 1861100400

-- Whom the player's blows may hit.
local Modes = { [0] = "全体", "和平", "组队", "家族", "善恶" }
function GetAttacModeBtnText(mode)
    return Modes[mode] or Modes[0]
end
function GetNextAttacModeBtnText(mode)
    return (mode + 1) % 5
end
function OnSetAttacMode(mode, before)
end
