-- Somebody's stall.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "", 1000, 600)
GUI:ButtonCreate(window, "Close", 1906300005, 958, 14)
Make.Caption(window, "StallName", "", 340, -9, 320, Make.Gold)
Make.Caption(window, "Edit0", "", 24, 24, 200)
Make.Frame(window, "ListFrame", 1900300030, 20, 56, 580, 452)
local list = GUI:WndCreateWnd(window, "ItemList", 0, 28, 62)
GUI:WndSetSizeM(list, 566, 440)
GUI:WndSetUserData(list, 0, 25)
for i = 0, 24 do
    local x, y = i % 3 * 188, math.floor(i / 3) * 72
    local button = GUI:ButtonCreate(list, "ItemBtn" .. i, 0, x, y)
    GUI:WndSetSizeM(button, 184, 68)
    GUI:ItemCtrlCreate(list, "Item" .. i, 1904600000, x + 2, y + 2, 64, 64)
    Make.Caption(list, "Name" .. i, "", x + 68, y + 4, 116)
    Make.Caption(list, "Price" .. i, "", x + 68, y + 34, 116, Make.Gold)
end
local panel = GUI:WndCreateWnd(window, "GUITipPanel", 0, 616, 60)
GUI:WndSetSizeM(panel, 360, 300)
Make.Caption(window, "PriceTitle", "单价", 620, 372, 60)
Make.Caption(window, "Price", "", 690, 372, 280, Make.Gold)
Make.Button(window, "SubCountButton", "少", 620, 412)
Make.Field(window, "AmountEdit", 708, 416, 80, 4)
Make.Button(window, "AddCountButton", "多", 812, 412)
for _, name in ipairs({ "SubCountButton", "AddCountButton" }) do
    GUI:WndSetSizeM(GUI:WndFindChildM(window, name), 60, 30)
end
Make.Caption(window, "TotalTitle", "共", 620, 452, 60)
Make.Caption(window, "TotalPrice", "", 690, 452, 280, Make.Gold)
Make.Button(window, "Buy", "买下", 720, 492)
Make.Amount(window, "YinLiang", 1856000007, 20, 520, 180)
Make.Amount(window, "YuanBao", 1856000003, 210, 520, 150)
Make.Button(window, "PrevBtn", "上一摊", 24, 560)
Make.Button(window, "NextBtn", "下一摊", 150, 560)
Make.Button(window, "TakeCare", "关注", 276, 560)
Make.Button(window, "PrivateChat", "私聊", 402, 560)
