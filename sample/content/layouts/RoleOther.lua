-- What he is to others.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 96)
for i = 0, 2 do
    Make.Caption(window, "TEXT" .. i, "", 40, 20 + i * 48, 120)
    Make.Frame(window, "EditBK" .. i, 1900300030, 170, 16 + i * 48, 150, 36)
    Make.Caption(window, "Edit" .. i, "", 176, 19 + i * 48, 138, Make.Gold)
end
