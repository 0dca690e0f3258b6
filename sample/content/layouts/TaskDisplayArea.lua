-- All about one quest.
local area = LuaGlobal.AttachPartent
GUI:WndSetPosM(area, 346, 56)
GUI:WndSetSizeM(area, 640, 480)
Make.Frame(area, "GUI_2", 1900300030, 0, 0, 642, 440)
Make.Text(area, "titleEdit", 20, 10, 600, 30)
Make.Text(area, "Edit", 20, 40, 600, 60)
for _, part in ipairs({ { "Accept", 0, 90 }, { "FromNPC", 83, 140 }, { "Finish", 232, 90 }, { "ToNPC", 315, 200 } }) do
    Make.Text(area, part[1], part[2] + 20, 130, part[3], 26)
end
Make.Caption(area, "Goal", "", 20, 160, 600)
Make.Text(area, "GoalEdit", 20, 190, 600, 80)
Make.Caption(area, "Awards", "", 20, 280, 600)
for _, amount in ipairs({ { "CoinsBG", "CoinEdit", 1856000007 }, { "ExpBG", "ExpEdit", 1861100910 } }) do
    local panel = GUI:WndCreateWnd(area, amount[1], 0, 0, 312)
    GUI:WndSetSizeM(panel, 76, 56)
    local icon = GUI:ImageCreate(panel, "Icon", amount[3], 24, 0)
    GUI:ImageSetFitSize(icon, true)
    GUI:WndSetSizeM(icon, 28, 28)
    Make.Caption(panel, amount[2], "", 0, 28, 70, Make.Gold)
end
for i = 1, 6 do
    GUI:ItemCtrlCreate(area, "Item" .. i, 1904600000, 0, 374, 56, 56)
end
Make.Caption(area, "Optional", "", 20, 280, 600)
for i = 7, 18 do
    GUI:ItemCtrlCreate(area, "Item" .. i, 1904600000, 0, 374, 44, 44)
end
Make.Button(area, "goForTask", "前往", 260, 450)
