-- Two columns of functions with their keys.
local window = LuaGlobal.AttachPartent
for cell = 0, 13 do
    local x, y = 190 + cell % 2 * 330, 60 + math.floor(cell / 2) * Make.Row
    Make.Frame(window, "Frame" .. cell, 1900300030, x, y - 9, 322, 48)
    GUI:WndSetTextColorM(GUI:EditCreate(window, "HotKeyNameBK" .. cell, x + 10, y - 9, 190, 48), Make.Gold)
    GUI:WndSetTextColorM(GUI:EditCreate(window, "HotKeyStrBK" .. cell, x + 202, y - 9, 112, 48), Make.Ink)
end
GUI:ScrollBarVCreate(window, "ScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, 860, 52, 384)
Make.Caption(window, "Hint", "点一格，再按新的键；退格键清除。", 190, 456, 660)
for i, button in ipairs({ { "OK", "保存" }, { "Cancel", "撤销" }, { "Reset", "默认" } }) do
    Make.Button(window, button[1], button[2], 176 + i * 160, 512)
end
