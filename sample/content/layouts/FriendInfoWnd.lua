-- One player, beside the list that he was chosen from.
local window = LuaGlobal.AttachPartent
local width, height = 310, 410
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.Close(window, "CloseBtn", width - 42)
GUI:WndSetSizeM(GUI:ImageCreate(window, "Avatar", 0, 24, 24), 60, 60)
Make.Label(window, "Name", "", 98, 24, 160, Make.Gold)
Make.Label(window, "Sex", "", 98, 54, 40)
Make.Label(window, "Profession", "", 142, 54, 90)
for i, row in ipairs({ "Family", "Title", "IsOnline", "Map", "Team" }) do
    local y = 64 + i * 42
    Make.Label(window, row .. "S", "", 28, y, 80, Make.Gold)
    Make.Label(window, row .. "Edit", "", 110, y, 180)
end
Make.Foot(window, { { "ChatBtn", "写信" }, { "PrivateChatBtn", "私聊" } })
