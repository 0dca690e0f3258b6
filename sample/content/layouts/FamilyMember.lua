-- Who belongs to it: all, or those with a title or a name.
local window = LuaGlobal.AttachPartent
Family.Page(window)
Family.List(window, "TitlesLB", "封号", 16, 44, 130, 330)
Make.Caption(window, "MembersHead", "名字　　　　　　等级　　　　　　封号　　　　　　贡献", 162, 14, 564, Make.Gold)
Family.List(window, "MembersLB", "", 162, 44, 564, 330)
Make.Field(window, "SearchStrEdit", 26, 388, 110, 14)
Make.SmallButton(window, "SearchMemberBtn", "搜索", 154, 384)
Family.Pager(window, 250, 384)
Make.Caption(window, "NumberTitle", "人数", 560, 386, 60)
GUI:WndSetTextColorM(GUI:EditCreate(window, "MemberNumEdit", 624, 390, 50, 26), Make.Gold)
for i, button in ipairs({ { "AddMemberBtn", "邀请" }, { "DelMemberBtn", "请出" }, { "TitleSetBtn", "授封号" },
    { "TitleResetBtn", "收封号" }, { "TitleEditBtn", "改封号" }, { "QuitMemberBtn", "离开" } }) do
    Make.Button(window, button[1], button[2], 16 + (i - 1) * 119, 432)
end
