-- The treasure house: which of its panels are seen, what the market answers, and how things come into its cell.
House = House or {}
local Panels = { "BottomBuyWnd", "BottomRecordWnd", "BottomMineWnd", "AroundImage7", "ConfirmSellRoleBtn" }
local Kind = 101 -- of windows that take things

local function Child(path)
    return GUI:WndFindWindow(0, "CBGDealerWnd," .. path)
end

function House.Begin()
    for _, name in ipairs({ "ShowCapTipWnd", "VerifyWnd" }) do
        GUI:WndSetVisible(GUI:WndFindChildM(House.window, name), false)
    end
    for _, name in ipairs({ "MyTradeBtn", "RecordBtn", "SellRoleBtn" }) do
        GUI:WndSetVisible(GUI:WndFindChildM(House.window, name), true)
    end
    House.Show(0, 0, 0, 0, "BottomBuyWnd")
end

function House.Show(_, _, _, _, panel)
    for _, name in ipairs(Panels) do
        local isShown = name == panel or (name == "ConfirmSellRoleBtn" and panel == "AroundImage7")
        GUI:WndSetVisible(GUI:WndFindChildM(House.window, name), isShown)
    end
    GUI:WndSetTextM(GUI:WndFindChildM(House.window, "ColTitle4"), panel == "BottomRecordWnd" and "买家" or "卖家")
    local isSelling = panel == "BottomMineWnd"
    GUI:WndSetVisible(GUI:WndFindChildM(House.window, "CBGDealerExplain"), not isSelling and panel ~= "AroundImage7")
    UI:Lua_WndCloseItemWindow(Kind)
    if isSelling then
        UI:Lua_WndOpenItemWindow(Kind, "House.Held")
    end
end

-- Over the list, beside the cell that takes something out of it.
function House.OpenBag()
    Things.OpenBag()
    GUI:WndGetScreenPos(House.window)
    GUI:WndSetPosM(GUI:WndFindWindow(0, "Package"), LuaRet[1] + 60, LuaRet[2] + 76)
end

-- The account has signed: the way to the own things is free.
function House.Sell()
    GUI:WndSetVisible(GUI:WndFindChildM(House.window, "ChangeBtn"), false)
    win_msg_up("可以出售了")
end

function House.Held()
    return {}
end

-- What is tapped in the bag.
Listen(LUA_EVENT_ITEMWNDMOVEITEMIN, function(kind, slot)
    local cell = Child("BottomMineWnd,BM_Item")
    if kind == Kind and cell ~= 0 then
        GUI:ItemCtrlSetGUIData(cell, slot)
    end
end)

-- What comes of the steps of a role's sale.
local function Tell(_, _, text)
    if text and text ~= "" then
        win_msg_up(text)
    end
end
Listen(LUA_EVENT_CANGBAOGE_ERRMSG, Tell)
Listen(LUA_EVENT_CANGBAOGE_CLIENTMSG, function(_, text)
    Tell(0, 0, text)
end)

function OnCBGZftSigningIllus()
    CL:CangbaogeTicket("ZFT_WITHDRAWAL_ILLUS")
end
CBGDealerWnd = {}
function CBGDealerWnd.OpenVipCenter()
    CL:CangbaogeTicket("")
end

-- ---- A role that is for sale, among the roles

Listen(LUA_EVENT_ENTERGAME_ROLE, function(guid, name, status)
    local ask = GUI:WndFindWindow(0, "SelectRole,CancelroleWnd")
    if status == 6 and ask ~= 0 then
        House.role = guid
        GUI:WndSetTextM(GUI:WndFindChildM(ask, "Text"), name .. "正在宝库出售，要取回吗？")
        GUI:WndSetVisible(ask, true)
    end
end)

function House.TakeBack()
    CL:CangBaoGeCancelSellRole(House.role, "taken", "House.OnTakenBack")
    GUI:WndSetVisible(GUI:WndFindWindow(0, "SelectRole,CancelroleWnd"), false)
end

function House.LeaveSold(button)
    GUI:WndSetVisible(GUI:WndGetParentM(button), false)
end

function House.OnTakenBack()
    win_msg_up(LuaParam[2])
end

function House.Open()
    CL:OnCBGDealerWnd()
end

function House.Pay()
    CL:OnPaymentWindow()
end
