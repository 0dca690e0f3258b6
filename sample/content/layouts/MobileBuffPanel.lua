-- The states that the player is in, below his head.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 196, 108)
GUI:WndSetCanRevMsg(window, false)
local back = GUI:ImageCreate(window, "Img_Bg", 0, 0, 0)
for i = 1, 10 do
    local x = (i - 1) * 44
    local icon = GUI:ImageCreate(back, "BuffImage" .. i, 0, x, 0)
    GUI:ImageSetFitSize(icon, true)
    GUI:WndSetSizeM(icon, 32, 32)
    GUI:WndSetFontSize(Make.Caption(back, "BuffTime" .. i, "", x - 6, 33, 44, Make.Gold, 22), 18)
end
