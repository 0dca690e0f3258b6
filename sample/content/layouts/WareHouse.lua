-- What the keeper of the warehouse holds for the player, beside the bag.
local window = LuaGlobal.AttachPartent
local width = Make.Store(window, "仓吏沈算的库房", 0, 482)
Make.Cells(window, 40, 24, 56)
local below = 56 + 5 * Make.CellStep + 8
Make.Amount(window, "CountEdit", 1856000007, 24, below, 150)
Make.Button(window, "SaveMoney", "存入", 190, below + 1)
Make.Button(window, "OutMoney", "取出", 318, below + 1)
Make.Button(window, "SortOut", "整理", width - 144, below + 1)
