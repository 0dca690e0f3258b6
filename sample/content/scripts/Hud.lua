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

-- The forms of the security lock: up to the old password, the new one, and that again.
Lock = {}
function Lock.Form(title, fields)
    local window = LuaGlobal.AttachPartent
    local width, height = 460, 170 + fields * 56
    Make.Panel(window, title, width, height)
    Make.Caption(window, "Desc", "", 20, 40, width - 40, Make.Ink)
    local names = fields == 3 and { "O", "", "C" } or { "", "C" }
    for i = 1, fields do
        local y = 34 + i * 56
        Make.Caption(window, "Password" .. names[i], "", 24, y, 130, Make.Gold)
        Make.Field(window, "EditPassword" .. names[i], 172, y + 2, 240, 20)
    end
    Make.Button(window, "Cancel", "取消", 96, height - 62)
    Make.Button(window, "Ok", "确定", 252, height - 62)
    GUI:ButtonCreate(window, "Close", 1906300005, width - 42, 14)
end
LuaGlobal.BigMapShowBossReliveTime = true
