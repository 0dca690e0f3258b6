-- What the role does by itself.
local window = LuaGlobal.AttachPartent
for i = 0, 11 do
    if i ~= 6 and i ~= 7 then
        local place = i < 6 and i or i - 2
        Make.Check(window, "Check" .. i, "", 200 + place % 2 * 340, 70 + math.floor(place / 2) * Make.Row)
    end
end
Make.Check(window, "Check6", "自动练习技能", 200, 380)
Make.Choice(window, "Combox0", 460, 380, 100)
Make.Check(window, "Check7", "练习间隔（毫秒）", 200, 440)
Make.Field(window, "Edit0", 460, 440, 100, 6)
