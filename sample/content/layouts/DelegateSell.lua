-- A thing is offered to whoever comes.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "我要寄售", 440, 300)
GUI:WndSetPosM(window, 190, 210)
GUI:ItemCtrlCreate(window, "ITEM", 1904600000, 30, 50, 64, 64)
Make.Caption(window, "Desc", "", 100, 50, 320)
Make.Caption(window, "PriceTitle", "单价", 30, 132, 60)
Make.Field(window, "EDT_PRICE", 100, 136, 150)
Make.Check(window, "RADIO_GOLD", "铜钱", 100, 186)
Make.Check(window, "RADIO_YB", "元宝", 220, 186)
Make.Button(window, "OK", "寄售", 90, 240)
Make.Button(window, "CANCEL", "算了", 230, 240)
