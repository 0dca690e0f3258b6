-- What opens beside a thing that is pressed: TipParam says about what.

-- In the largest unit that fits.
local function Left(seconds)
    for _, unit in ipairs({ { 86400, "天" }, { 3600, "小时" }, { 60, "分钟" } }) do
        if seconds >= unit[1] then
            return math.floor(seconds / unit[1]) .. unit[2]
        end
    end
    return seconds .. "秒"
end

LuaGlobal.VIPPanelDescription = "升到哪一级，那一级和以下的方便就都有。只想要其中一样，也可以单买。"

function tipLayoutFunctionVipLevel()
    local left = tonumber(TipParam.time)
    local isOne = tonumber(TipParam.level) > 0
    return Tips.Say({ { "VIP " .. TipParam.level, "GOLD" },
        { left > 0 and "还有 " .. Left(left) or isOne and "一直有效" or "还没有升级" } }, 200)
end

function tipLayoutFunctionVipAction()
    local left = tonumber(TipParam.leavetime)
    return Tips.Say({ { TipParam.name, "GOLD" }, { TipParam.desc }, { "VIP " .. TipParam.level .. "  " .. TipParam.active },
        { left > 0 and "还有 " .. Left(left) or "" } })
end
