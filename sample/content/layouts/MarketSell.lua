-- A thing for somebody who wants it, out of the bag that opens beside it.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "卖给他", 440, 250)
GUI:WndSetPosM(window, 190, 210)
GUI:ItemCtrlCreate(window, "ITEM", 1904600000, 30, 44, 64, 64)
Make.Label(window, "NAME", "", 108, 44, 310, Make.Gold)
Make.Label(window, "VALUE", "", 108, 76, 310)
Make.Label(window, "TotalTitle", "可得", 34, 132, 60)
Make.Label(window, "TOTAL_VALUE", "", 108, 132, 310, Make.Gold)
Make.Foot(window, { { "OK", "卖出" }, { "CANCEL", "算了" } })
