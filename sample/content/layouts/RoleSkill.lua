-- What the player can do, five to a page, and what that does. A skill is dragged from here onto a bar, or gets a key.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 88)
Worn.Skills(window, 24, 540, function(row, x, y)
    GUI:WndSetFontSize(Make.Label(window, "About" .. row, "", 106, y + 31, 390, Make.Faint), 18)
    Make.Touchable(GUI:ButtonCreate(window, "HotKey" .. row, 1931950000, x, y))
end)
GUI:WndAddTimer(window, 7, 200, "Worn.Describe")
