-- A thing for somebody who wants it; it is dragged here from the bag.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "卖给他", 420, 250)
GUI:ItemCtrlCreate(window, "ITEM", 1904600000, 30, 50, 64, 64)
Make.Caption(window, "NAME", "", 104, 50, 280, Make.Gold)
Make.Caption(window, "VALUE", "", 104, 82, 290)
Make.Caption(window, "TotalTitle", "可得", 30, 132, 60)
Make.Caption(window, "TOTAL_VALUE", "", 100, 132, 250, Make.Gold)
Make.Button(window, "OK", "卖出", 80, 190)
Make.Button(window, "CANCEL", "算了", 220, 190)
