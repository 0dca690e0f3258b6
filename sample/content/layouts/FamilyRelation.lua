-- Its friends and foes, and whom it fights.
local window = LuaGlobal.AttachPartent
Family.Page(window)
for i, side in ipairs({ { "Ally", "同盟" }, { "Enemy", "敌对" } }) do
    local x = 16 + (i - 1) * 200
    Family.List(window, side[1] .. "LB", side[2], x, 44, 184, 330)
    Make.SmallButton(window, side[1] .. "AddBtn", "添加", x + 4, 384)
    Make.SmallButton(window, side[1] .. "DelBtn", "解除", x + 96, 384)
end
Family.Text(window, "InfoRE", "InfoScroll", "大事记", 416, 44, 310, 370)
GUI:WndRegistScriptEx(Make.Button(window, "Feud", "宣战", 16, 430), 1003, "Family.Ask", "feud")
GUI:WndRegistScriptEx(Make.Button(window, "Siege", "攻打城堡", 150, 430), 1003, "Family.Ask", "siege")
Make.Caption(window, "Founded", "建立于", 470, 434, 90)
GUI:WndSetTextColorM(GUI:EditCreate(window, "CreateTimeEdit", 570, 436, 150, 26), Make.Gold)
