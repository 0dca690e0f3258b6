-- The hero's bag, beside the player's.
local window = LuaGlobal.AttachPartent
local width = Make.Store(window, "英雄的背包", 0, 482)
Make.Cells(window, 40, 24, 56)
local below = 56 + 5 * Make.CellStep + 8
Make.Caption(window, "PageEdit", "", 24, below, 90)
Make.Button(window, "DivideItem", "拆分", width - 270, below + 1)
Make.Button(window, "SettlePackage", "整理", width - 144, below + 1)
