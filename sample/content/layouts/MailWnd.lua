-- One letter, beside the mailbox.
local window = LuaGlobal.AttachPartent
local width, height = 420, 500
GUI:WndSetPosM(window, 600, 80)
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.Close(window, "CLOSE", width - 42)
Make.Caption(window, "From", "寄信人", 22, 20, 70, Make.Gold)
local sender = GUI:EditCreate(window, "GUI_EDT_SENDER", 100, 24, 220, 26)
GUI:WndSetTextColorM(sender, Make.Ink)
Make.Frame(window, "TextFrame", 1900300030, 20, 54, width - 40, 190)
Make.Text(window, "GUI_EDT_TEXT", 34, 66, width - 68, 166)
for i, money in ipairs({ { "GUI_EDT_GOLD", "GETGOLD", 1856000007 }, { "GUI_EDT_YUANBAO", "GETYUANBAO", 1856000003 } }) do
    local y = 216 + i * 42
    Make.Frame(window, money[1] .. "Frame", 1900300030, 22, y, 180, 34)
    local coin = GUI:ImageCreate(window, money[1] .. "Coin", money[3], 26, y + 3)
    GUI:ImageSetFitSize(coin, true)
    GUI:WndSetSizeM(coin, 28, 28)
    local amount = GUI:EditCreate(window, money[1], 62, y + 4, 130, 26)
    GUI:WndSetTextColorM(amount, Make.Gold)
    Make.SmallButton(window, money[2], "收下", 214, y)
end
for i = 0, 4 do
    GUI:ItemCtrlCreate(window, "ITEM" .. i, 1904600000, 28 + i * 74, 352, 64, 64)
end
Make.Button(window, "DELETE", "删除", 70, 438)
Make.Button(window, "CLOSE2", "关闭", 230, 438)
