-- The account's roles in a column at the left; the stage is free for the one who is chosen.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local top = math.max(height / 2 - 236, 24)

for place = 0, 2 do
    local x, y = 36, top + place * 124
    Make.Frame(window, "Place" .. place, 1900300060, x, y, 312, 108)
    local card = Make.Frame(window, "NameBack" .. place, 1900300050, x, y, 312, 108)
    local role = GUI:ButtonCreate(window, "RoleButton" .. place, 0, x, y)
    GUI:WndSetSizeM(role, 312, 108)
    Make.Words(window, "PlayerName" .. place, "", x + 14, y + 18, 164, 34, 24, Make.Gold)
    Make.Caption(window, "PlayerLevel" .. place, "", x + 54, y + 58, 50)
    Make.Caption(card, "Level", "级", 96, 58, 36)
    Make.Quiet(window, "DeleteRole" .. place, "删除", x + 174, y + 32)
    Make.Button(window, "RoleCreateButton" .. place, "新角色", x + 96, y + 39)
end
Make.Quiet(window, "Back", "返回", 36, height - 64)
Make.Quiet(window, "ResetRole", "恢复角色", 178, height - 64)
Make.Go(window, "EnterGame", "进入世界", width - 186, height - 66)

-- For a role that is for sale in the treasure house.
local sold = GUI:WndCreateWnd(window, "CancelroleWnd", 0, width / 2 - 210, height / 2 - 80)
GUI:WndSetSizeM(sold, 420, 150)
Make.Frame(sold, "Frame", 1900300000, 0, 0, 420, 150)
Make.Caption(sold, "Text", "", 10, 30, 400, Make.Gold)
Make.Button(sold, "TakeBack", "取回", 70, 90, "House.TakeBack")
Make.Button(sold, "Leave", "算了", 230, 90, "House.LeaveSold")
GUI:WndSetVisible(sold, false)
