-- What the player can do, five to a page. A skill is dragged from here onto a bar, or gets a key.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 92)
Worn.Skills(window, 24, 540, 70, function(row, y)
    GUI:WndSetFontSize(Make.Caption(window, "Des" .. row, "", 92, y + 37, 290, GUI:MakeARGB(255, 170, 160, 140), 20), 15)
    GUI:ButtonCreate(window, "HotKey" .. row, 1931950000, 508, y + 10)
end)
