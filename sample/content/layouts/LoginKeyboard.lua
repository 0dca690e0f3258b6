-- Keys for a password. What is on them is drawn anew each time.
local window = LuaGlobal.AttachPartent
local step = 58
Make.Frame(window, "Frame", 1900300000, -14, -14, 10 * step + 22, 4 * step + 22)
for key = 0, 36 do
    local row = key < 10 and 0 or 1 + math.floor((key - 10) / 10)
    local column = key < 10 and key or (key - 10) % 10
    Make.Key(window, "Key" .. key, column * step, row * step, step - 6)
end
Make.Key(window, "Key37", 7 * step, 3 * step, 2 * step - 6)
GUI:WndSetSizeM(window, 10 * step, 4 * step)
