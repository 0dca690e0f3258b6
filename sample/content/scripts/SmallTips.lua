-- What opens beside a thing while a finger rests on it: TipParam says about whom or what.

-- The largest unit that fits, as below the pictures of states.
local function Left(seconds)
    for _, unit in ipairs({ { 86400, "天" }, { 3600, "小时" }, { 60, "分钟" } }) do
        if seconds >= unit[1] then
            return math.floor(seconds / unit[1]) .. unit[2]
        end
    end
    return seconds .. "秒"
end

function tipLayoutFunctionBuff()
    local id, left = tonumber(TipParam.BUFFID), tonumber(TipParam.BUFFLEFTTIME)
    local function Of(column)
        return CL:GetBuffProp(id, column) and LuaRet or ""
    end
    local lines = { { Of(BUFF_PROP_NAME), "GOLD" }, { Of(BUFF_PROP_TIPS) }, { TipParam.BUFFTIPDESC } }
    if left > 0 then
        lines[4] = { "还有 " .. Left(left), "GREEN" }
    end
    return Tips.Say(lines, 240)
end

-- A member of the team.
function tipLayoutFunctionTeamHead()
    local function Of(what)
        return CL:GetTeamPropByPlayerGUIDAll(TipParam.ROLEGUID, what) and LuaRet or ""
    end
    local Name, Level, MapName, Family, Health, MostHealth = 0, 3, 7, 8, 9, 10
    local lines = { { string.format("%s  %d级", Of(Name), tonumber(Of(Level)) or 0), "GOLD" }, { Of(MapName) } }
    if Of(Family) ~= "" then
        lines[#lines + 1] = { Of(Family) }
    end
    lines[#lines + 1] = { string.format("生命  %d / %d", tonumber(Of(Health)) or 0, tonumber(Of(MostHealth)) or 0), "GREEN" }
    return Tips.Say(lines, 240)
end

function tipLayoutFunctionVipLevel()
    local left = tonumber(TipParam.time)
    return Tips.Say({ { "VIP " .. TipParam.level, "GOLD" }, { left > 0 and "还有 " .. Left(left) or "一直有效" } }, 200)
end

function tipLayoutFunctionVipAction()
    local left = tonumber(TipParam.leavetime)
    return Tips.Say({ { TipParam.name, "GOLD" }, { TipParam.desc }, { "VIP " .. TipParam.level .. "  " .. TipParam.active },
        { left > 0 and "还有 " .. Left(left) or "" } })
end
