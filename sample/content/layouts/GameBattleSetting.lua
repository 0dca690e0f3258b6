-- What the role does by itself.
local window = LuaGlobal.AttachPartent
for i = 0, 11 do
    if i ~= 6 and i ~= 7 then
        local place = i < 6 and i or i - 2
        Make.Check(window, "Check" .. i, "", 200 + place % 2 * 320, 80 + math.floor(place / 2) * 44)
    end
end
Make.Frame(window, "Line", 1900300030, 196, 322, 650, 130)
Make.Check(window, "Check6", "自动练习技能", 220, 342)
Make.Choice(window, "Combox0", 420, 342, 90)
Make.Check(window, "Check7", "练习间隔（毫秒）", 220, 396)
Make.Field(window, "Edit0", 420, 396, 90, 6)
