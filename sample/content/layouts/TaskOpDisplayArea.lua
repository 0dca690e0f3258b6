-- The parts of a quest; the game stacks those that there are.
local area = LuaGlobal.AttachPartent
Make.Text(area, "Description", 0, 0, 362, 80)
Make.Text(area, "GoalDescrip", 0, 0, 362, 80)
for _, heading in ipairs({ "Goal", "Rewards", "Optional" }) do
    Make.Caption(area, heading, "", 0, 0, 340)
end
for _, amount in ipairs({ { "Coins", "CoinEdit", 1856000007 }, { "Exp", "ExpEdit", 1861100910 } }) do
    local icon = GUI:ImageCreate(area, amount[1], amount[3], 0, 0)
    GUI:ImageSetFitSize(icon, true)
    GUI:WndSetSizeM(icon, 26, 26)
    local number = Make.Label(area, amount[2], "", 0, 0, 90)
    GUI:WndSetSizeM(number, 90, 20) -- beside its picture, whose row is no higher
    GUI:WndAddProperty(number, "keeps_colour", "1")
end
for i = 1, 18 do
    GUI:ItemCtrlSetBackImageIsAdapt(GUI:ItemCtrlCreate(area, "Item" .. i, 1904600000, 0, 0, 52, 52), true)
end
