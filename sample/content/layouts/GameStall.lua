-- The player's stall, on the left half of the screen so that the bag has room beside it.
local window = LuaGlobal.AttachPartent
local width = Make.Store(window, "我的摊位", 0, 560)
Make.Caption(window, "NameTitle", "招牌", 24, 52, 50)
Make.Field(window, "StallName", 86, 54, 300, 30)
Make.Grid(window, "Item", 0, 25, 5, 24, 104)
Make.Caption(window, "PriceTitle", "单价", 392, 110, 60)
Make.Caption(window, "ItemPrice", "", 392, 140, 170, Make.Gold)
Make.Button(window, "CutDown", "下架", 400, 190)
Make.Button(window, "UploadItem", "挑选", 400, 242)
Make.Button(window, "Log", "账本", 400, 294)
Make.Button(window, "StartStall", "开始摆摊", 24, 466)
Make.Button(window, "EndStall", "不摆了", 160, 466)
Make.Caption(window, "Help", "点背包里的东西，再点它说明上的按钮。", 24, 510, 340, GUI:MakeARGB(255, 170, 160, 140))
