-- The player's contacts: himself above, the pages below, and a line to look for a name.
local window = LuaGlobal.AttachPartent
local width, height = 336, 560
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.Close(window, "CloseBtn", width - 42)
GUI:WndSetSizeM(GUI:ImageCreate(window, "AvatarImg", 0, 22, 22), 60, 60)
Make.Caption(window, "NameEdit", "", 92, 22, 190, Make.Gold)
Make.Caption(window, "ProfessionEdit", "", 92, 52, 90)
Make.Caption(window, "GradeEdit", "", 182, 52, 60)
for i, tab in ipairs({ { "FriendBtn", "好友" }, { "RecentContactBtn", "最近" }, { "BlackListBtn", "黑名单" } }) do
    Make.Tab(window, tab[1], tab[2], 20 + (i - 1) * 100, 92)
end
Make.Frame(window, "ListFrame", 1900300030, 20, 124, width - 40, 330)
for _, name in ipairs({ "FriendLB", "RecentContactLB", "BlackListLB" }) do
    local list = GUI:ListBoxCreate(window, name, 28, 132, width - 56, 314)
    GUI:ListBoxSetOffsetY(list, 12)
    GUI:ListBoxSetDefaultColor(list, 2, Make.Ink)
end
Make.Field(window, "SearchEdit", 32, 472, 156, 14)
Make.SmallButton(window, "SearchBtn", "找", 224, 466)
Make.Button(window, "AddFriendBtn", "添加好友", (width - 120) / 2, 510)
