-- A wish that whoever has the thing may serve.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "我要求购", 440, 410)
for i, title in ipairs({ "什么", "几件", "单价" }) do
    Make.Label(window, "Title" .. i, title, 34, i * Make.Row - 10, 60)
end
Make.Choice(window, "COMBO_ITEM", 110, 46, 240)
Make.Field(window, "EDT_COUNT", 110, 102, 90, 3)
Make.Field(window, "EDT_PRICE", 110, 158, 180)
Make.Check(window, "RADIO_GOLD", "金币", 102, 214)
Make.Check(window, "RADIO_YB", "元宝", 232, 214)
Make.Label(window, "TotalTitle", "共", 34, 270, 60)
Make.Label(window, "EDT_TOTAL_PRICE", "", 110, 270, 300, Make.Gold)
Make.Foot(window, { { "OK", "求购" }, { "CANCEL", "算了" } })
Make.OnEnter(window, "OK")
