-- The hero's window: what he wears on the left, beside it his numbers or his skills.
local window = LuaGlobal.AttachPartent
local width = Make.Store(window, "英雄", 0, 640)
for i, tab in ipairs({ { "HeroPropertyPage", "属性" }, { "HeroSkillPage", "技能" }, { "HeroProtectPage", "保护" } }) do
    Make.Tab(window, tab[1], tab[2], 24 + (i - 1) * 102, 46)
end
GUI:WndRegistScript(Make.SmallButton(window, "Bag", "背包", width - 248, 32), 1003, "Heroes.Bag")
GUI:WndRegistScript(Make.SmallButton(window, "Home", "回家", width - 150, 32), 1003, "Heroes.Home")
