-- A shop: forty goods to a page on the left, pushed up and down, and the chosen one on the right.
local window = LuaGlobal.AttachPartent
local Width, Height = 800, 560
Make.Panel(window, "铺子", Width, Height)
GUI:WndSetIsESCClose(window, true)
Make.Close(window, "Close", Width - 42)
Make.Tab(window, "ShopPage", "货架", 24, 44)
Make.Tab(window, "TaobaoPage", "旧物", 128, 44)

Make.Frame(window, "ListFrame", 1900300030, 22, 74, 482, 414)
local list = GUI:WndCreateScrollWnd(window, "ItemList", 30, 82, 468, 398)
for i = 0, 39 do
    local x, y = i % 2 * 224, math.floor(i / 2) * 74
    local button = GUI:ButtonCreate(list, "ItemBtn" .. i, 0, x, y)
    GUI:WndSetSizeM(button, 218, 70)
    GUI:ItemCtrlCreate(list, "Item" .. i, 1904600000, x + 3, y + 3, 64, 64)
    Make.Label(list, "Name" .. i, "", x + 76, y + 6, 142)
    Make.Label(list, "Price" .. i, "", x + 76, y + 36, 142, Make.Gold)
end
Make.Button(window, "PageLeft", "上一页", 90, 510)
Make.Caption(window, "PageEdit", "", 216, 510, 90)
Make.Button(window, "PageRight", "下一页", 312, 510)

local x = 520
Make.Frame(window, "ChosenFrame", 1900300030, x, 74, 258, 414)
GUI:ItemCtrlCreate(window, "itemCtrl", 1904600000, x + 12, 86, 64, 64)
Make.Label(window, "name", "", x + 88, 88, 160, Make.Gold)
Make.Label(window, "price", "", x + 88, 118, 160)
Make.Text(window, "info", x + 14, 162, 232, 130)
Make.SmallButton(window, "decreaseBtn", "少", x + 12, 304)
Make.SmallButton(window, "increaseBtn", "多", x + 162, 304)
Make.Caption(window, "amount", "1", x + 98, 304, 62)
Make.Label(window, "Total", "共", x + 16, 350, 40)
Make.Label(window, "totalPrice", "", x + 56, 350, 190, Make.Gold)
Make.Button(window, "buyGold_Btn", "买下", x + 7, 396)
Make.Button(window, "GoldBulkBuy", "多买", x + 131, 396)
Make.Amount(window, "GlodEdit", 1856000007, x + 12, 446, 234)
