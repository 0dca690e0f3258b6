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
for i, bar in ipairs({ { "HP", 1861100005, 1861100002 }, { "MP", 1861100006, 1861100003 } }) do
    local y = 16 + i * 25
    Picture(bar[1] .. "Back", bar[2], 104, y)
    Picture("Player" .. bar[1], bar[3], 106, y + 2)
    Make.Words(window, bar[1] .. "Edit", "", 106, y + 1, 196, 22, 18, GUI:MakeARGB(255, 255, 255, 255))
end
Make.Words(window, "PlayerName", "", 108, 13, 130, 26, 20, Make.Gold)
Make.Words(window, "PlayerLevel", "", 240, 13, 40, 26, 20, Make.Gold)
Make.Words(window, "LevelWord", "级", 274, 13, 24, 26, 18, Make.Ink)
