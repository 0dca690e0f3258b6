-- What one piece costs.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "定个价", 380, 250)
Make.Label(window, "PriceTitle", "单价", 34, 52, 60)
Make.Field(window, "Price", 100, 52, 230)
Make.Check(window, "Check0", "金币", 92, 116)
Make.Check(window, "Check1", "元宝", 212, 116)
GUI:CheckBoxSetCheck(GUI:WndFindChildM(window, "Check0"), true)
Make.Foot(window, { { "OK", "就这个价" }, { "Cancle", "算了" } })
Make.OnEnter(window, "OK")
