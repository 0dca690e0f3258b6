-- All about one quest. The game stacks its parts from the area's upper edge on, below the title; what is given in any
-- case stands at the lower one.
local area = LuaGlobal.AttachPartent
GUI:WndSetPosM(area, 360, 96)
GUI:WndSetSizeM(area, 640, 440)
Make.Frame(area, "GUI_2", 1900300030, -16, -40, 646, 440)
Make.Text(area, "titleEdit", 0, -30, 610, 30)
Make.Text(area, "Edit", 0, 0, 610, 60)
for _, part in ipairs({ { "Accept", 0, 90 }, { "FromNPC", 83, 140 }, { "Finish", 232, 90 }, { "ToNPC", 315, 200 } }) do
    Make.Text(area, part[1], part[2], 130, part[3], 26)
end
Make.Caption(area, "Goal", "", 0, 160, 610)
Make.Text(area, "GoalEdit", 0, 190, 610, 80)
Make.Caption(area, "Awards", "", 0, 314, 100)
for _, amount in ipairs({ { "CoinsBG", "CoinEdit", 1856000007 }, { "ExpBG", "ExpEdit", 1861100910 } }) do
    local panel = GUI:WndCreateWnd(area, amount[1], 0, 0, 314)
    GUI:WndSetSizeM(panel, 76, 56)
    local icon = GUI:ImageCreate(panel, "Icon", amount[3], -6, 2) -- four digits begin at 24
    GUI:ImageSetFitSize(icon, true)
    GUI:WndSetSizeM(icon, 26, 26)
    Make.Label(panel, amount[2], "", 30, -1, 70, Make.Gold)
end
Make.Caption(area, "Optional", "", 0, 280, 610)
for i = 1, 18 do
    local side = i <= 6 and 48 or 44
    GUI:ItemCtrlSetBackImageIsAdapt(GUI:ItemCtrlCreate(area, "Item" .. i, 1904600000, 0, 342, side, side), true)
end
Make.Button(area, "goForTask", "前往", 260, 410)
