-- The consignment market: kinds on the left, orders on the right, eight to a page.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "寄售行", 1180, 650)
Make.Close(window, "Close", 1138)
for i, tab in ipairs({ { "BTN_SELLLIST", "买东西" }, { "BTN_BUYLIST", "卖东西" }, { "BTN_MINELIST", "我的委托" } }) do
    Make.Tab(window, tab[1], tab[2], i * 104 - 80, 36)
end
Make.Frame(window, "Body", 1900300030, 20, 66, 1140, 512)
GUI:WndSetUserData(GUI:TreeCreate(window, "GUI_TREE", 34, 80, 160, 486), Make.Finger, 0)

local Top, Step = 130, 54
local list = Make.List(window, "ORDERS", 262, Top, 780, 8 * Step)
Make.Columns(list, { 0, 170, 400, 466, 590, 700 })
GUI:ListBoxSetOffsetY(list, Step - 24)
Make.Empty(list, "这里现在没有东西。\n点下面的“我要寄售”或“我要求购”，写下第一张委托。")
for row = 0, 7 do
    local y = Top + row * Step
    GUI:ItemCtrlCreate(window, "ITEM" .. row + 1, 1904600000, 206, y + 1, 50, 50)
    GUI:ItemCtrlCreate(window, "ITEM_" .. row, 1904600000, 206, y + 1, 50, 50)
    Make.SmallButton(window, "BTN_BUY" .. row + 1, "买", 1060, y + 11)
    Make.SmallButton(window, "BTN_SELL" .. row + 1, "卖", 1060, y + 11)
end
Make.Field(window, "EDT_SEARCH", 218, 84, 200)
Make.Button(window, "BTN_SEARCH", "找", 440, 84)
Make.OnEnter(window, "BTN_SEARCH")
Make.Button(window, "BTN_SHOWALL", "全部", 572, 84)
Make.Choice(window, "SORT", 760, 84, 200)
Make.Empty(Make.List(window, "GUI_MINELIST", 40, 86, 1100, 480), "你还没有委托。")

Make.Amount(window, "EDT_GOLD", 1856000007, 24, 596, 190)
Make.Amount(window, "EDT_YB", 1856000003, 224, 596, 150)
Make.Button(window, "BTN_PREV", "上一页", 420, 596)
Make.Caption(window, "EDT_PAGE", "", 546, 596, 90)
Make.Button(window, "BTN_NEXT", "下一页", 642, 596)
Make.Button(window, "CANCEL", "撤销委托", 530, 596)
Make.Button(window, "BTN_DSELL", "我要寄售", 880, 596)
Make.Button(window, "BTN_DBUY", "我要求购", 1016, 596)

-- The page of one's own orders has no use for some fields; their frames go with them.
for _, id in ipairs({ "EDT_SEARCH", "SORT", "EDT_GOLD", "EDT_YB" }) do
    GUI:WndRegistScript(GUI:WndFindChildM(window, id), 1013, "DealerWnd_FrameFollows")
end
function DealerWnd_FrameFollows(field)
    for _, part in ipairs({ "Frame", "Coin" }) do
        local picture = GUI:WndFindChildM(GUI:WndGetParentM(field), GUI:WndGetIDM(field) .. part)
        if picture ~= 0 then
            GUI:WndSetVisible(picture, GUI:WndGetVisible(field))
        end
    end
end
