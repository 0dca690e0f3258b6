-- One member of the team: a narrow strip, since talks that are put away stand beside it.
local window = LuaGlobal.AttachPartent
local function Picture(id, image, x, y, width, height)
    local picture = GUI:ImageCreate(window, id, image, x, y)
    GUI:ImageSetFitSize(picture, true)
    GUI:WndSetSizeM(picture, width, height)
    GUI:WndSetCanRevMsg(picture, false)
end
Make.Frame(window, "GUI_2", 1900300030, 0, 0, 114, 36)
Picture("HeaderImage", 1989900000, 2, 3, 30, 30)
GUI:WndSetFontSize(Make.Caption(window, "RoleName", "", 32, 1, 56, Make.Gold, 16), 12)
GUI:WndSetFontSize(Make.Caption(window, "Level", "", 88, 1, 24, Make.Ink, 16), 11)
Picture("Back", 1861100005, 34, 17, 76, 6)
Picture("RoleHP", 1861100002, 35, 18, 74, 4)
for i = 0, 5 do
    Picture("Buff" .. i, 0, 34 + i * 13, 24, 11, 11)
end
