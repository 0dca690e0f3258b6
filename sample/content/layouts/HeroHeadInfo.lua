-- The hero's head, below the player's.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 10, 162)
local function Picture(id, image, x, y, width, height)
    local picture = GUI:ImageCreate(window, id, image, x, y)
    Make.Stretch(picture, width, height)
    GUI:WndSetCanRevMsg(picture, false)
    return picture
end
Picture("GUI_2", 1861100010, 0, 0, 216, 56)
Picture("HeaderImage", 1989900000, 8, 5, 46, 46)
for i, bar in ipairs({ { "RoleHP", 1861100002 }, { "RoleMP", 1861100003 } }) do
    Picture(bar[1] .. "Back", 1861100005, 60, 14 + i * 13, 148, 12)
    GUI:WndSetCanRevMsg(Picture(bar[1], bar[2], 61, 15 + i * 13, 146, 10), true)
end
local function Words(id, x, width, color)
    Make.Words(window, id, "", x, 4, width, 20, 18, color)
end
Words("RoleName", 58, 112, Make.Gold)
Words("Level", 176, 32, Make.Gold)
for i = 0, 9 do
    Picture("Buff" .. i, 0, 220 + i * 21, 18, 19, 19)
end
local order = GUI:ButtonCreate(window, "Order", 0, 6, 3)
GUI:WndSetSizeM(order, 50, 50)
GUI:WndRegistScript(order, 1003, "Heroes.Order")
Make.Caption(window, "OrderName", "", 28, 34, 30, Make.Gold, 20)
local drop = Picture("DummyImage", 1904600005, 6, 3, 50, 50)
GUI:WndSetCanRevMsg(drop, true)
