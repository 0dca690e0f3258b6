-- Its friends and foes, and whom it fights.
local window = LuaGlobal.AttachPartent
Family.Page(window)
for i, side in ipairs({ { "Ally", "同盟", "还没有同盟。" }, { "Enemy", "敌对", "没有仇家。" } }) do
    local x = 16 + (i - 1) * 222
    Make.Empty(Family.List(window, side[1] .. "LB", side[2], x, 44, 206, 396), side[3])
    Make.SmallButton(window, side[1] .. "AddBtn", "添加", x, 460)
    Make.SmallButton(window, side[1] .. "DelBtn", "解除", x + 104, 460)
end
Family.Text(window, "InfoRE", "InfoScroll", "大事记", 460, 44, 386, 452)
GUI:WndRegistScriptEx(Make.Button(window, "Feud", "宣战", 16, 518), 1003, "Family.Ask", "feud")
GUI:WndRegistScriptEx(Make.Button(window, "Siege", "攻打城堡", 152, 518), 1003, "Family.Ask", "siege")
Make.Label(window, "Founded", "建立于", 580, 518, 70)
Make.Label(window, "CreateTimeEdit", "", 654, 518, 190, Make.Gold)
