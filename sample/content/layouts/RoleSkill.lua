-- What the player can do, five to a page. A skill is dragged from here onto a bar, or gets a key.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 88)
Worn.Skills(window, 24, 540, function(row, x, y)
    Make.Label(window, "Des" .. row, "", 106, y + 31, 370, Make.Faint)
    Make.Touchable(GUI:ButtonCreate(window, "HotKey" .. row, 1931950000, x, y))
end)
