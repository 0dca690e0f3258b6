-- A shop: forty goods to a page on the left, the chosen one on the right.
local window = LuaGlobal.AttachPartent
local Width, Height = 760, 520
Make.Panel(window, "铺子", Width, Height)
GUI:WndSetIsESCClose(window, true)
Make.Close(window, "Close", Width - 42)
Make.Tab(window, "ShopPage", "货架", 24, 46)
Make.Tab(window, "TaobaoPage", "旧物", 124, 46)

Make.Frame(window, "ListFrame", 1900300030, 22, 76, 440, 384)
local list = GUI:WndCreateWnd(window, "ItemList", 0, 30, 84)
GUI:WndSetSizeM(list, 424, 368)
for i = 0, 39 do
    local x, y = i % 2 * 212, math.floor(i / 2) * 74
    local button = GUI:ButtonCreate(list, "ItemBtn" .. i, 0, x, y)
    GUI:WndSetSizeM(button, 206, 70)
    GUI:ItemCtrlCreate(list, "Item" .. i, 1904600000, x + 3, y + 3, 64, 64)
    Make.Caption(list, "Name" .. i, "", x + 70, y + 6, 130)
    Make.Caption(list, "Price" .. i, "", x + 70, y + 36, 130, Make.Gold)
end
Make.Button(window, "PageLeft", "上一页", 90, 472)
Make.Caption(window, "PageEdit", "", 212, 472, 70)
Make.Button(window, "PageRight", "下一页", 284, 472)

local x = 484
Make.Frame(window, "ChosenFrame", 1900300030, x, 76, 252, 384)
GUI:ItemCtrlCreate(window, "itemCtrl", 1904600000, x + 12, 88, 64, 64)
Make.Caption(window, "name", "", x + 80, 92, 160, Make.Gold)
Make.Caption(window, "price", "", x + 80, 122, 160)
Make.Text(window, "info", x + 12, 164, 228, 120)
Make.SmallButton(window, "decreaseBtn", "少", x + 12, 298)
Make.SmallButton(window, "increaseBtn", "多", x + 156, 298)
Make.Caption(window, "amount", "1", x + 96, 300, 60)
Make.Caption(window, "Total", "共", x + 12, 340, 50)
Make.Caption(window, "totalPrice", "", x + 60, 340, 160, Make.Gold)
Make.Button(window, "buyGold_Btn", "买下", x + 4, 380)
Make.Button(window, "GoldBulkBuy", "多买", x + 128, 380)
Make.Amount(window, "GlodEdit", 1856000007, x + 12, 420, 226)
