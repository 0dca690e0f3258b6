-- What one piece costs.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "定个价", 360, 230)
Make.Caption(window, "PriceTitle", "单价", 40, 56, 60)
Make.Field(window, "Price", 110, 58, 190)
Make.Check(window, "Check0", "铜钱", 90, 112)
Make.Check(window, "Check1", "元宝", 200, 112)
GUI:CheckBoxSetCheck(GUI:WndFindChildM(window, "Check0"), true)
Make.Button(window, "OK", "就这个价", 50, 170)
Make.Button(window, "Cancle", "算了", 190, 170)
