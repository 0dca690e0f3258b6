-- One member of the team.
local window = LuaGlobal.AttachPartent
local function Picture(id, image, x, y, width, height)
    local picture = GUI:ImageCreate(window, id, image, x, y)
    Make.Stretch(picture, width, height)
    GUI:WndSetCanRevMsg(picture, false)
end
Make.Frame(window, "GUI_2", 1900300060, 0, 0, 170, 48)
Picture("HeaderImage", 1989900000, 4, 4, 40, 40)
Make.Label(window, "RoleName", "", 50, 0, 82, Make.Gold)
Make.Label(window, "Level", "", 136, 0, 30)
GUI:WndSetFontSize(GUI:WndFindChildM(window, "RoleName"), 18)
GUI:WndSetFontSize(GUI:WndFindChildM(window, "Level"), 18)
Picture("Back", 1861100005, 50, 30, 112, 10)
Picture("RoleHP", 1861100002, 51, 31, 110, 8)
for i = 0, 5 do
    Picture("Buff" .. i, 0, 2 + i * 28, 49, 14, 14)
end
