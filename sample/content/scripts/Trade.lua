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
        win_msg_up("附近没有人")
    elseif CL:GetPlayerInStallState(guid) then
        CL:QueryPlayerStall(guid)
    else
        CL:DoTrade(guid)
    end
end

-- Requests wait in the middle of the upper edge until they are answered, the oldest first.
local Most = 3 -- of an older one the game itself gets rid
local waiting = {}
local function ShowRequest()
    local window = GUI:WndFindWindow(0, "TradeRequest")
    if window ~= 0 then
        GUI:WndClose(window)
    end
    if not waiting[1] then
        return
    end
    window = GUI:WndCreateWnd(0, "TradeRequest", 0, 440, 100)
    GUI:WndSetSizeM(window, 400, 110)
    Make.Frame(window, "Frame", 1900300000, 0, 0, 400, 110)
    Make.Caption(window, "Who", waiting[1].name .. " 想和你交易", 20, 16, 360, Make.Gold)
    GUI:WndRegistScriptEx(Make.Button(window, "Yes", "好", 60, 62), 1003, "Trade.Answer", "1")
    GUI:WndRegistScriptEx(Make.Button(window, "No", "不了", 220, 62), 1003, "Trade.Answer", "0")
end
Listen(LUA_EVENT_ONLOGIN, function()
    waiting = {}
end)
Listen(LUA_EVENT_P2PINVITE, function(guid, name)
    for _, one in ipairs(waiting) do
        if one.guid == guid then
            return
        end
    end
    table.insert(waiting, { guid = guid, name = name })
    if #waiting > Most then
        table.remove(waiting, 1)
        ShowRequest()
    elseif #waiting == 1 then
        ShowRequest()
    end
end)

function Trade.Answer(_, _, _, _, accepts)
    CL:AcceptP2pInvite(table.remove(waiting, 1).guid, tonumber(accepts))
    ShowRequest()
end

Listen(LUA_EVENT_P2PLOCK, function(side, isLocked)
    local lamp = GUI:WndFindWindow(0, "ItemExchange,TargetLock")
    if lamp ~= 0 and side == 2 then
        GUI:WndSetTextM(lamp, isLocked == 1 and "已锁定" or "对方锁定")
    end
end)
