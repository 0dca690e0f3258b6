-- Two columns of functions with their keys.
local window = LuaGlobal.AttachPartent
for cell = 0, 13 do
    local x, y = 196 + cell % 2 * 318, 72 + math.floor(cell / 2) * 56
    Make.Frame(window, "Frame" .. cell, 1900300030, x - 6, y - 8, 308, 46)
    local name = GUI:EditCreate(window, "HotKeyNameBK" .. cell, x + 4, y + 2, 160, 26)
    GUI:WndSetTextColorM(name, Make.Gold)
    local key = GUI:EditCreate(window, "HotKeyStrBK" .. cell, x + 170, y + 2, 120, 26)
    GUI:WndSetTextColorM(key, Make.Ink)
end
GUI:ScrollBarVCreate(window, "ScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, 842, 70, 390)
Make.Caption(window, "Hint", "点一格，再按新的键；退格键清除。", 190, 474, 660)
Make.Button(window, "OK", "保存", 260, 520)
Make.Button(window, "Cancel", "撤销", 460, 520)
Make.Button(window, "Reset", "默认", 660, 520)
