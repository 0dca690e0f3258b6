-- One player, beside the list that he was chosen from.
local window = LuaGlobal.AttachPartent
local width, height = 290, 400
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.Close(window, "CloseBtn", width - 42)
GUI:WndSetSizeM(GUI:ImageCreate(window, "Avatar", 0, 22, 24), 60, 60)
Make.Caption(window, "Name", "", 92, 24, 150, Make.Gold)
Make.Caption(window, "Sex", "", 92, 54, 50)
Make.Caption(window, "Profession", "", 142, 54, 90)
for i, row in ipairs({ "Family", "Title", "IsOnline", "Map", "Team" }) do
    local y = 64 + i * 42
    Make.Caption(window, row .. "S", "", 20, y, 70, Make.Gold)
    Make.Frame(window, row .. "Frame", 1900300030, 92, y - 2, 176, 36)
    Make.Caption(window, row .. "Edit", "", 96, y, 168)
end
Make.Button(window, "ChatBtn", "写信", 18, 340)
Make.Button(window, "PrivateChatBtn", "私聊", 150, 340)
