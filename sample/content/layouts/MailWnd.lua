-- One letter, beside the mailbox.
local window = LuaGlobal.AttachPartent
local width, height = 430, 590
GUI:WndSetPosM(window, 676, 84)
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.Close(window, "CLOSE", width - 42)
Make.Label(window, "From", "寄信人", 26, 22, 70, Make.Gold)
Make.Label(window, "GUI_EDT_SENDER", "", 100, 22, 240)
Make.Frame(window, "TextFrame", 1900300030, 20, 62, width - 40, 220)
Make.Text(window, "GUI_EDT_TEXT", 34, 74, width - 68, 196)
for i, money in ipairs({ { "GUI_EDT_GOLD", "GETGOLD", 1856000007 }, { "GUI_EDT_YUANBAO", "GETYUANBAO", 1856000003 } }) do
    local y = 248 + i * Make.Row
    Make.Amount(window, money[1], money[3], 24, y, 250)
    Make.SmallButton(window, money[2], "收下", 296, y)
end
for i = 0, 4 do
    GUI:ItemCtrlCreate(window, "ITEM" .. i, 1904600000, 28 + i * 76, 416, 64, 64)
end
Make.Foot(window, { { "DELETE", "删除" }, { "CLOSE2", "关闭" } })
