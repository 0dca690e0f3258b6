-- Buying and selling: how trades between players begin.
LuaGlobal.InputMoneyMaxCharNum = 12
LuaGlobal.VipLevelSel_NormalColor, LuaGlobal.VipLevelSel_SelectColor = Make.Ink, Make.Gold
LuaGlobal.StallOpenType = 2 -- a tap on who sells, or on the name of his stall

Trade = {}

function Trade.Stall()
    CL:ShowStallGUI()
end

-- Whoever stands next to the player: looks at his stall, or asks him for a trade.
function Trade.AskNearest()
    CL:GetNearPlayerListByCount(1)
    local nearest = LuaRet and LuaRet[1]
    local guid = nearest and nearest[7]
    if not guid then
        return
    end
    if CL:GetPlayerInStallState(guid) then
        CL:QueryPlayerStall(guid)
    else
        CL:DoTrade(guid)
    end
end

-- A request waits in the middle of the upper edge until it is answered.
Listen(LUA_EVENT_P2PINVITE, function(guid, name)
    local window = GUI:WndCreateWnd(0, "TradeRequest", 0, 440, 100)
    GUI:WndSetSizeM(window, 400, 110)
    Make.Frame(window, "Frame", 1900300000, 0, 0, 400, 110)
    Make.Caption(window, "Who", name .. " 想和你交易", 20, 16, 360, Make.Gold)
    GUI:WndRegistScriptEx(Make.Button(window, "Yes", "好", 60, 62), 1003, "Trade.Answer", guid .. ",1")
    GUI:WndRegistScriptEx(Make.Button(window, "No", "不了", 220, 62), 1003, "Trade.Answer", guid .. ",0")
end)

function Trade.Answer(button, _, _, _, answer)
    local guid, accepts = answer:match("(%d+),(%d)")
    CL:AcceptP2pInvite(guid, tonumber(accepts))
    GUI:WndClose(GUI:WndGetParentM(button))
end

Listen(LUA_EVENT_P2PLOCK, function(side, isLocked)
    local lamp = GUI:WndFindWindow(0, "ItemExchange,TargetLock")
    if lamp ~= 0 and side == 2 then
        GUI:WndSetTextM(lamp, isLocked == 1 and "已锁定" or "对方锁定")
    end
end)
