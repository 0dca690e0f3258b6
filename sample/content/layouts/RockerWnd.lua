-- A stick: a base, a ring that points where the finger is, a knob, and how fast the player goes.
local window = LuaGlobal.AttachPartent
for place, picture in pairs({ [2] = 1861000001, [3] = 1861000002, [4] = 1861000003, [5] = 1861000004 }) do
    GUI:WndSetUserData(window, picture, place)
end
GUI:WndSetUserData(window, 150, 0)
GUI:WndSetUserData(window, 160, 1)
GUI:WndSetUserData(window, 1, 6)
GUI:ImageCreate(window, "ControlBg", 1861000001, 0, 0)
GUI:ImageCreate(window, "ControlRing", 1861000006, 0, 0)
GUI:ImageCreate(window, "TextImage", 1861000003, 0, 0)
GUI:ImageCreate(window, "Control", 1861000005, 0, 0)
