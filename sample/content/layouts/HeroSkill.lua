-- What the hero can do, and what of it he does.
local window = LuaGlobal.AttachPartent
Worn.Skills(window, 8, 278, 76, function(row, y)
    GUI:ButtonCreate(window, "SkillEnable" .. row, 1906300133, 236, y + 14)
end)
