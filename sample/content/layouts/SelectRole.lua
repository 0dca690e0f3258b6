-- The account's roles in a column at the left; the stage is free for the one who is chosen.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local top = height / 2 - 230

for place = 0, 2 do
    local x, y = 36, top + place * 150
    Make.Frame(window, "NameBack" .. place, 1900300000, x, y, 300, 136)
    local role = GUI:ButtonCreate(window, "RoleButton" .. place, 0, x, y)
    GUI:WndSetSizeM(role, 300, 84)
    Make.Caption(window, "PlayerName" .. place, "", x + 20, y + 16, 260, Make.Gold, 36)
    Make.Caption(window, "PlayerLevel" .. place, "", x + 20, y + 50, 260)
    Make.Button(window, "DeleteRole" .. place, "删除", x + 90, y + 88)
    Make.Button(window, "RoleCreateButton" .. place, "新角色", x + 90, y + 48)
end
Make.Button(window, "Back", "返回", 36, height - 56)
Make.Button(window, "ResetRole", "恢复角色", 216, height - 56)
Make.Button(window, "EnterGame", "进入世界", width - 180, height - 56)
Make.Chosen = Make.Caption(window, "Chosen", "", width / 2 - 200, height * 0.1, 400, Make.Gold, 40)

-- For a role that is for sale in the treasure house.
local sold = GUI:WndCreateWnd(window, "CancelroleWnd", 0, width / 2 - 210, height / 2 - 80)
GUI:WndSetSizeM(sold, 420, 150)
Make.Frame(sold, "Frame", 1900300000, 0, 0, 420, 150)
Make.Caption(sold, "Text", "", 10, 30, 400, Make.Gold)
Make.Button(sold, "TakeBack", "取回", 70, 90, "House.TakeBack")
Make.Button(sold, "Leave", "算了", 230, 90, "House.LeaveSold")
GUI:WndSetVisible(sold, false)
