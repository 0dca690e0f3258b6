-- Buying and selling: how trades between players begin.
LuaGlobal.InputMoneyMaxCharNum = 12
LuaGlobal.VipLevelSel_NormalColor, LuaGlobal.VipLevelSel_SelectColor = Make.Ink, Make.Gold
LuaGlobal.StallOpenType = 2 -- a tap on who sells, or on the name of his stall

Trade = Trade or {}

function Trade.Stall()
    CL:ShowStallGUI()
end

-- The player who is chosen, or else whoever stands next: looks at his stall, or asks him for a trade.
function Trade.AskNearest()
    CL:GetNearPlayerListByCount(200)
    local near, chosen = LuaRet or {}, CL:GetCurSelectRoleGUID()
    local guid = near[1] and near[1][7]
    for _, player in ipairs(near) do
        if player[7] == chosen then
            guid = chosen
        end
    end
    if not guid then
        win_msg_up("附近没有人")
    elseif CL:GetPlayerInStallState(guid) then
        CL:QueryPlayerStall(guid)
    else
        CL:DoTrade(guid)
    end
end

-- Beside the mall's list stand goods for all kinds of money, and the game writes only how much.
local Currencies = { [0] = "元宝", "绑元", "积分", "金币", "绑金" }
Listen(LUA_EVENT_UPDATE_MALL_CHARTS_DATA, function(_, goods)
    for i, good in pairs(goods) do
        local currency, price, now = Currencies[good[5]] or "", good[6], good[7]
        if now < price then
            GUI:RichEditAppendString(GUI:WndFindWindow(0, "GameMall,SortPrice" .. i - 1),
                "#COLOR<A:255,R:158,G:156,B:150>#" .. currency .. "#COLOREND#")
        end
        GUI:RichEditAppendString(GUI:WndFindWindow(0, "GameMall,SortNowPrice" .. i - 1), currency)
    end
end)

Listen(LUA_EVENT_P2PINVITE, function(guid, name)
    Company.Ask("AcceptP2pInvite", guid, name .. " 想和你交易", 3)
end)

Listen(LUA_EVENT_ONP2PTRADEOK, function()
    win_msg_up("成交了，东西已经在背包里。")
end)

Listen(LUA_EVENT_P2PLOCK, function(side, isLocked)
    local lamp = GUI:WndFindWindow(0, "ItemExchange,TargetLock")
    if lamp ~= 0 and side == 2 then
        GUI:WndSetTextM(lamp, isLocked == 1 and "已锁定" or "对方锁定")
    end
end)
