-- The player's contacts: himself above, the pages below, and a line to look for a name.
local window = LuaGlobal.AttachPartent
local width, height = 370, 620
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.Title(window, "好友", width)
Make.Close(window, "CloseBtn", width - 42)
GUI:WndSetSizeM(GUI:ImageCreate(window, "AvatarImg", 0, 24, 20), 60, 60)
Make.Label(window, "NameEdit", "", 98, 20, 200, Make.Gold)
Make.Label(window, "ProfessionEdit", "", 98, 50, 80)
Make.Label(window, "GradeEdit", "", 182, 50, 60)
for i, tab in ipairs({ { "FriendBtn", "好友" }, { "RecentContactBtn", "最近" }, { "BlackListBtn", "黑名单" } }) do
    Make.Tab(window, tab[1], tab[2], 28 + (i - 1) * 106, 108)
end
Make.Frame(window, "ListFrame", 1900300030, 20, 138, width - 40, 352)
for _, list in ipairs({ { "FriendLB", "还没有好友。\n点“添加好友”，认识一位。" }, { "RecentContactLB", "最近没有和谁说过话。" },
    { "BlackListLB", "黑名单是空的。" } }) do
    Make.Empty(Make.List(window, list[1], 28, 146, width - 56, 336), list[2])
end
Make.Field(window, "SearchEdit", 34, 508, 206, 14)
Make.SmallButton(window, "SearchBtn", "找", 262, 508)
Make.Foot(window, { { "AddFriendBtn", "添加好友" } })
