-- The player's own head: portrait, name, level, health and mana.
local window = LuaGlobal.AttachPartent
local function Picture(id, image, x, y)
    local picture = GUI:ImageCreate(window, id, image, x, y)
    GUI:WndSetCanRevMsg(picture, false)
    return picture
end
Picture("Frame", 1861100001, 4, 4)
local portrait = Picture("HeaderImage", 1989900000, 12, 12)
GUI:WndSetSizeM(portrait, 84, 84)
Picture("HPBack", 1861100005, 104, 42)
Picture("PlayerHP", 1861100002, 106, 44)
Picture("MPBack", 1861100006, 104, 66)
Picture("PlayerMP", 1861100003, 106, 68)
local function Words(id, x, y, width, size, color)
    GUI:WndSetFontSize(Make.Caption(window, id, "", x, y, width, color, size + 4), size)
end
Words("PlayerName", 112, 17, 148, 18, Make.Gold)
Words("PlayerLevel", 262, 17, 40, 18, Make.Gold)
Words("HPEdit", 106, 42, 196, 14)
Words("MPEdit", 106, 63, 196, 13)
