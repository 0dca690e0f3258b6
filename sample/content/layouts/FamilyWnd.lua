-- The player's family: its name, and a tab for each page.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "家族", 880, 640)
UI:Lua_GetScreenSize()
local free = LuaRet[1] - 880
GUI:WndSetPosM(window, math.min(free / 2, free - 300), (LuaRet[2] - 640) / 2) -- a member's sheet finds room beside it
Make.Close(window, "CloseBtn", 838)
for i, tab in ipairs({ { "FamilyMainPage", "概况" }, { "FamilyRelationPage", "盟友" }, { "FamilyMemberPage", "成员" },
    { "FamilyChatPage", "说话" } }) do
    Make.Tab(window, tab[1], tab[2], 20 + (i - 1) * 104, 34)
end
Make.Label(window, "NameEdit", "", 446, 30, 130, Make.Gold)
GUI:EditCreate(window, "FamilyID", 0, 0, 10, 10)
Make.Check(window, "ShowOnlineCB", "只看在线", 590, 22)
Make.SmallButton(window, "ApplyListBtn", "申请", 738, 22)
