-- What the player wears; a tap shows it, and takes it off.
local window = GUI:WndCreateWnd(LuaGlobal.AttachPartent, "Worn", 0, 0, 0)
local width = Make.Store(window, "身上", 0, 330)
for i, place in ipairs(Things.Worn) do
    local x, y = 48 + (i - 1) % 5 * 102, 60 + math.floor((i - 1) / 5) * 126
    GUI:ItemCtrlCreate(window, "Worn" .. place[1], 1904600000, x, y, 64, 64)
    Make.Caption(window, "Place" .. place[1], place[2], x - 10, y + 68, 84)
end
Things.ShowWorn()
