-- Whom the player has chosen.
local window = LuaGlobal.AttachPartent
local function Picture(id, image, x, y, width, height)
    local picture = GUI:ImageCreate(window, id, image, x, y)
    if width then
        Make.Stretch(picture, width, height)
    end
    GUI:WndSetCanRevMsg(picture, false)
    return picture
end
Picture("GUI_2", 1861100010, 0, 4)
Picture("HeaderImage", 0, 12, 13, 60, 60)
Picture("Back", 1861100005, 80, 34, 246, 24)
local health = Picture("RoleHP", 1861100002, 82, 36, 242, 20)
GUI:WndSetUserData(health, 1989900000, 6) -- archers; the game has pictures of the others
GUI:WndSetUserData(health, 1989905000, 7)
for _, bar in ipairs({ "MultiBackHP", "MultiDecreaseHP", "MultiFrontHP" }) do
    Picture(bar, 1861100007, 82, 36, 242, 20)
end
for i = 1, 4 do
    Picture("BloodNum" .. i, 0, 330 + i * 16, 34)
end
local function Words(id, x, y, width, size, color)
    Make.Words(window, id, "", x, y, width, size + 4, size, color)
end
Words("RoleName", 84, 10, 190, 20, Make.Gold)
Words("Level", 276, 10, 46, 20, Make.Gold)
Words("HPEdit", 82, 35, 242, 18, GUI:MakeARGB(255, 255, 255, 255))
for i = 0, 9 do
    Picture("Buff" .. i, 0, 84 + i % 6 * 25, 60 + math.floor(i / 6) * 24, 20, 20)
end
-- Only players can be looked at.
Heroes.look = Make.SmallButton(window, "Look", "看看", 242, 71)
GUI:WndRegistScript(Heroes.look, 1003, "Heroes.Look")
GUI:WndSetVisible(Heroes.look, false)
