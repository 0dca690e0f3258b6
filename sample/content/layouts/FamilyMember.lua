-- Who belongs to it: all, or those with a title or a name.
local window = LuaGlobal.AttachPartent
Family.Page(window)
Family.List(window, "TitlesLB", "封号", 16, 44, 150, 396)
for i, head in ipairs({ "名字", "等级", "封号", "贡献" }) do
    Make.Label(window, "Head" .. i, head, 190 + (i - 1) * 162, 12, 120, Make.Gold)
end
Family.List(window, "MembersLB", "", 182, 44, 664, 396)
Make.Field(window, "SearchStrEdit", 26, 460, 140, 14)
Make.SmallButton(window, "SearchMemberBtn", "搜索", 190, 460)
Make.OnEnter(window, "SearchMemberBtn")
Family.Pager(window, 320, 460)
Make.Label(window, "NumberTitle", "人数", 690, 460, 50)
Make.Label(window, "MemberNumEdit", "", 744, 460, 60, Make.Gold)
for i, button in ipairs({ { "AddMemberBtn", "邀请" }, { "DelMemberBtn", "请出" }, { "TitleSetBtn", "授封号" },
    { "TitleResetBtn", "收封号" }, { "TitleEditBtn", "改封号" }, { "QuitMemberBtn", "离开" } }) do
    Make.Button(window, button[1], button[2], 18 + (i - 1) * 141, 518)
end
