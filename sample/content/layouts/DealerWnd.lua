-- The consignment market: kinds on the left, orders on the right, eight to a page.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "寄售行", 1060, 600)
Make.Close(window, "Close", 1018)
Make.Tab(window, "BTN_SELLLIST", "买东西", 24, 40)
Make.Tab(window, "BTN_BUYLIST", "卖东西", 124, 40)
Make.Tab(window, "BTN_MINELIST", "我的委托", 224, 40)
Make.Frame(window, "Body", 1900300030, 20, 70, 1020, 470)
GUI:TreeCreate(window, "GUI_TREE", 30, 80, 150, 440)

GUI:ListBoxCreate(window, "ORDERS", 262, 118, 640, 400)
GUI:ListBoxSetOffsetY(GUI:WndFindChildM(window, "ORDERS"), 25)
for row = 0, 7 do
    local y = 112 + row * 50
    GUI:ItemCtrlCreate(window, "ITEM" .. row + 1, 1904600000, 200, y, 46, 46)
    GUI:ItemCtrlCreate(window, "ITEM_" .. row, 1904600000, 200, y, 46, 46)
    Make.Button(window, "BTN_BUY" .. row + 1, "买", 920, y + 6)
    Make.Button(window, "BTN_SELL" .. row + 1, "卖", 920, y + 6)
    for _, name in ipairs({ "BTN_BUY", "BTN_SELL" }) do
        GUI:WndSetSizeM(GUI:WndFindChildM(window, name .. row + 1), 90, 44)
    end
end
Make.Field(window, "EDT_SEARCH", 210, 82, 150)
Make.Button(window, "BTN_SEARCH", "找", 380, 76)
Make.Button(window, "BTN_SHOWALL", "全部", 506, 76)
Make.Choice(window, "SORT", 650, 82, 170)
GUI:ListBoxCreate(window, "GUI_MINELIST", 40, 90, 980, 430)

Make.Amount(window, "EDT_GOLD", 1856000007, 24, 550, 170)
Make.Amount(window, "EDT_YB", 1856000003, 204, 550, 130)
Make.Button(window, "BTN_PREV", "上一页", 350, 549)
Make.Caption(window, "EDT_PAGE", "", 476, 549, 70)
Make.Button(window, "BTN_NEXT", "下一页", 552, 549)
Make.Button(window, "CANCEL", "撤销委托", 450, 549)
Make.Button(window, "BTN_DSELL", "我要寄售", 780, 549)
Make.Button(window, "BTN_DBUY", "我要求购", 910, 549)
