-- Some of what somebody sells.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "买多少份？", 420, 270)
GUI:ItemCtrlCreate(window, "ITEM", 1904600000, 30, 50, 64, 64)
Make.Caption(window, "NAME", "", 104, 50, 280, Make.Gold)
Make.Caption(window, "VALUE", "", 104, 82, 290)
Make.Caption(window, "CountTitle", "份数", 30, 138, 60)
Make.Field(window, "COUNT", 100, 142, 80, 3)
Make.Caption(window, "TotalTitle", "共", 200, 138, 40)
Make.Caption(window, "TOTAL_VALUE", "", 240, 138, 150, Make.Gold)
Make.Button(window, "OK", "买下", 80, 210)
Make.Button(window, "CANCEL", "算了", 220, 210)
