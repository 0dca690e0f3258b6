-- The account's roles in a column at the left; the stage is free for the one who is chosen.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local top = math.max(height / 2 - 236, 24)

for place = 0, 2 do
    local x, y = 36, top + place * 124
    Make.Frame(window, "Place" .. place, 1900300060, x, y, 312, 108)
    local role = GUI:ButtonCreate(window, "RoleButton" .. place, 1969100000, x, y)
    GUI:WndSetUserData(role, 1969100000, 0) -- the first of the pictures for each job and gender
    Make.Label(window, "PlayerName" .. place, "", x + 102, y + 20, 120, Make.Gold)
    Make.Label(window, "PlayerLevel" .. place, "", x + 148, y + 56, 40)
    local card = GUI:WndCreateWnd(window, "NameBack" .. place, 0, x, y)
    Make.Label(card, "Level", "等级", 102, 56, 44)
    Make.SmallButton(window, "DeleteRole" .. place, "删除", x + 216, y + 39)
    Make.Button(window, "RoleCreateButton" .. place, "新角色", x + 96, y + 39)
end
Make.Quiet(window, "Back", "返回", 36, height - 64)
Make.Quiet(window, "ResetRole", "恢复角色", 178, height - 64)
Make.Go(window, "EnterGame", "进入世界", width - 186, height - 66)

-- For a role that is for sale in the treasure house.
local sold = GUI:WndCreateWnd(window, "CancelroleWnd", 0, width / 2 - 230, height / 2 - 90)
GUI:WndSetSizeM(sold, 460, 180)
Make.Frame(sold, "Frame", 1900300050, 0, 0, 460, 180)
Make.Caption(sold, "Text", "", 10, 36, 440, Make.Gold)
Make.Foot(sold, { { "TakeBack", "取回", "House.TakeBack" }, { "Leave", "算了", "House.LeaveSold" } })
GUI:WndSetVisible(sold, false)
