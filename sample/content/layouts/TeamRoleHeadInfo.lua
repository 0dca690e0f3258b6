-- One member of the team, at the left edge.
local window = LuaGlobal.AttachPartent
local function Picture(id, image, x, y, width, height)
    local picture = GUI:ImageCreate(window, id, image, x, y)
    GUI:ImageSetFitSize(picture, true)
    GUI:WndSetSizeM(picture, width, height)
    GUI:WndSetCanRevMsg(picture, false)
end
Make.Frame(window, "GUI_2", 1900300030, 0, 0, 168, 48)
Picture("HeaderImage", 1989900000, 5, 5, 38, 38)
GUI:WndSetFontSize(Make.Caption(window, "Level", "", 46, 4, 28, Make.Ink, 18), 13)
GUI:WndSetFontSize(Make.Caption(window, "RoleName", "", 72, 4, 90, Make.Gold, 18), 14)
Picture("Back", 1861100005, 48, 26, 112, 12)
Picture("RoleHP", 1861100002, 49, 27, 110, 10)
for i = 0, 9 do
    Picture("Buff" .. i, 0, 2 + i * 17, 49, 15, 15)
end
