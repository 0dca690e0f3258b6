-- Keys for a password, below the button that opens and closes them. What is on them is drawn anew each time.
local window = LuaGlobal.AttachPartent
local step, top = 58, 30
Make.Frame(window, "Frame", 1900300050, -10, top - 10, 10 * step + 14, 4 * step + 14)
for key = 0, 36 do
    local row = key < 10 and 0 or 1 + math.floor((key - 10) / 10)
    local column = key < 10 and key or (key - 10) % 10
    Make.Key(window, "Key" .. key, column * step, top + row * step, step - 6,
        key < 10 and 1900300070) -- the game writes digits in a dark blue
end
Make.Key(window, "Key37", 7 * step, top + 3 * step, 3 * step - 6)
GUI:WndSetSizeM(window, 10 * step, top + 4 * step)
