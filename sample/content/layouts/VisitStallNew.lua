-- Somebody's stall: what he sells on the left, pushed up and down, and the chosen thing on the right.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "", 1020, 640)
Make.Close(window, "Close", 978)
Make.Words(window, "StallName", "", 360, -19, 300, 30, 22, Make.Gold)
Make.Label(window, "Edit0", "", 28, 20, 300)
Make.Frame(window, "ListFrame", 1900300030, 20, 56, 600, 470)
local list = GUI:WndCreateScrollWnd(window, "ItemList", 28, 64, 586, 454)
GUI:WndSetUserData(list, 25, 0)
for i = 0, 24 do
    local x, y = i % 2 * 283, math.floor(i / 2) * 74
    local button = GUI:ButtonCreate(list, "ItemBtn" .. i, 0, x, y)
    GUI:WndSetSizeM(button, 278, 70)
    GUI:ItemCtrlCreate(list, "Item" .. i, 1904600000, x + 3, y + 3, 64, 64)
    Make.Label(list, "Name" .. i, "", x + 76, y + 6, 202)
    Make.Label(list, "Price" .. i, "", x + 76, y + 36, 202, Make.Gold)
end
Make.Caption(window, "Hint", "点一件东西，看看它。", 636, 84, 360, Make.Faint) -- until its description lies over it
local panel = GUI:WndCreateWnd(window, "GUITipPanel", 0, 636, 56)
GUI:WndSetSizeM(panel, 360, 300)
Make.Label(window, "PriceTitle", "单价", 640, 376, 60)
Make.Label(window, "Price", "", 700, 376, 290, Make.Gold)
Make.SmallButton(window, "SubCountButton", "少", 640, 426)
Make.Field(window, "AmountEdit", 744, 426, 90, 4)
Make.SmallButton(window, "AddCountButton", "多", 854, 426)
Make.Label(window, "TotalTitle", "共", 640, 476, 60)
Make.Label(window, "TotalPrice", "", 700, 476, 290, Make.Gold)
Make.Amount(window, "YinLiang", 1856000007, 20, 536, 210)
Make.Amount(window, "YuanBao", 1856000003, 240, 536, 160)
for i, button in ipairs({ { "PrevBtn", "上一摊" }, { "NextBtn", "下一摊" }, { "TakeCare", "关注" }, { "PrivateChat", "私聊" } }) do
    Make.Button(window, button[1], button[2], i * 136 - 112, 588)
end
Make.Button(window, "Buy", "买下", 756, 536)
Make.OnEnter(window, "Buy")
