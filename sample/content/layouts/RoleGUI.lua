-- The player's own window, on the left half of the screen. Its pages lie below the tabs.
local window = LuaGlobal.AttachPartent
Make.Store(window, "角色", 0, 600)
for i, tab in ipairs({ { "RoleEquimentPage", "装备" }, { "RolePropertyPage", "属性" }, { "RoleStatusPage", "状态" },
    { "RoleSkillPage", "技能" }, { "RoleTitlePage", "称号" }, { "RoleOtherPage", "其他" }, { "RoleSkillSetPage", "技能栏" } }) do
    local button = Make.Tab(window, tab[1], tab[2], 8 + (i - 1) * 73, 46)
    GUI:ButtonSetScale(button, 7600, 10000)
    Make.Touchable(button, 74, 64)
end
