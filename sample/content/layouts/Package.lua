-- The bag, on the right half of the screen. The game fills its cells and its numbers.
local window = LuaGlobal.AttachPartent
local width = Make.Store(window, "背包", 1, 512)
for page = 0, 4 do
    Make.Tab(window, "Page" .. page, ({ "外袋", "里袋", "三", "四", "五" })[page + 1], 24 + page * 100, 46)
end
Make.Cells(window, 40, 24, 78)

local below = 78 + 5 * Make.CellStep + 6
Make.Amount(window, "YinLiang", 1856000007, 24, below, 150)
Make.Caption(window, "WeightText", "负重", 190, below + 1, 50)
GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "WeightRail", 1900300020, 244, below + 10), false)
GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "PackageWeight", 1900300021, 244, below + 10), false)
Make.Button(window, "DivideItem", "拆分", width - 270, below + 38)
Make.Button(window, "SettlePackage", "整理", width - 144, below + 38)
Make.Label(window, "Help", "点一件东西，看能做什么。", 24, below + 38, 280, Make.Faint)
