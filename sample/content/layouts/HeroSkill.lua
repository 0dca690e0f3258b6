-- What the hero can do, and what of it he does.
local window = LuaGlobal.AttachPartent
Worn.Skills(window, 8, 278, function(row, x, y)
    Make.Touchable(GUI:ButtonCreate(window, "SkillEnable" .. row, 1906300133, x + 8, y))
end)
