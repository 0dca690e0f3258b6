-- Some of what somebody sells.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "买多少份？", 440, 280)
GUI:ItemCtrlCreate(window, "ITEM", 1904600000, 30, 44, 64, 64)
Make.Label(window, "NAME", "", 108, 44, 310, Make.Gold)
Make.Label(window, "VALUE", "", 108, 76, 310)
Make.Label(window, "CountTitle", "份数", 34, 146, 60)
Make.Field(window, "COUNT", 100, 146, 80, 3)
Make.Label(window, "TotalTitle", "共", 210, 146, 30)
Make.Label(window, "TOTAL_VALUE", "", 242, 146, 180, Make.Gold)
Make.Foot(window, { { "OK", "买下" }, { "CANCEL", "算了" } })
Make.OnEnter(window, "OK")
