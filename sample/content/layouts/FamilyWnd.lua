-- The player's family: its name, and a tab for each page.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "家族", 760, 560)
GUI:WndSetPosM(window, 110, 76)
Make.Close(window, "CloseBtn", 718)
for i, tab in ipairs({ { "FamilyMainPage", "概况" }, { "FamilyRelationPage", "盟友" }, { "FamilyMemberPage", "成员" },
    { "FamilyChatPage", "说话" } }) do
    Make.Tab(window, tab[1], tab[2], 20 + (i - 1) * 100, 28)
end
GUI:EditCreate(window, "NameEdit", 416, 30, 100, 30)
GUI:EditCreate(window, "FamilyID", 0, 0, 10, 10)
Make.Check(window, "ShowOnlineCB", "只看在线", 518, 32)
Make.SmallButton(window, "ApplyListBtn", "申请", 634, 28)
