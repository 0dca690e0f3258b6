-- The player's stall, on the left half of the screen so that the bag has room beside it.
local window = LuaGlobal.AttachPartent
local width = Make.Store(window, "我的摊位", 0, 570)
Make.Label(window, "NameTitle", "招牌", 28, 50, 50)
Make.Field(window, "StallName", 86, 50, 300, 30)
Make.Grid(window, "Item", 0, 25, 5, 24, 98)
Make.Caption(window, "PriceTitle", "单价", 376, 100, 200)
Make.Caption(window, "ItemPrice", "", 376, 130, 200, Make.Gold)
for i, button in ipairs({ { "UploadItem", "挑选" }, { "CutDown", "下架" }, { "Log", "账本" } }) do
    Make.Button(window, button[1], button[2], 416, 130 + i * Make.Row)
end
Make.Caption(window, "Help", "点背包里的东西就能摆上来。", 24, 446, 340, Make.Faint)
Make.Foot(window, { { "StartStall", "开始摆摊" }, { "EndStall", "不摆了" } })
