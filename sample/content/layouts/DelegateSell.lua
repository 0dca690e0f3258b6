-- A thing is offered to whoever comes.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "我要寄售", 440, 330)
GUI:WndSetPosM(window, 190, 210)
GUI:ItemCtrlCreate(window, "ITEM", 1904600000, 30, 44, 64, 64)
Make.Caption(window, "Desc", "", 100, 60, 320)
Make.Label(window, "PriceTitle", "单价", 34, 140, 60)
Make.Field(window, "EDT_PRICE", 110, 140, 180)
Make.Check(window, "RADIO_GOLD", "金币", 102, 200)
Make.Check(window, "RADIO_YB", "元宝", 232, 200)
Make.Foot(window, { { "OK", "寄售" }, { "CANCEL", "算了" } })
Make.OnEnter(window, "OK")
