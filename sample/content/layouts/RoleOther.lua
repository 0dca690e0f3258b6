-- What he is to others.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 96)
for i = 0, 2 do
    Make.Label(window, "TEXT" .. i, "", 40, 20 + i * 48, 130)
    Make.Label(window, "Edit" .. i, "", 176, 20 + i * 48, 300, Make.Gold)
end
