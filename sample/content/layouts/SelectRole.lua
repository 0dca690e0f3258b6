-- The account's roles, each on a board of its own.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local left = width / 2 - 390

for place = 0, 2 do
    local x, y = left + place * 270, height * 0.22
    Make.Frame(window, "NameBack" .. place, 1900300000, x, y, 240, 300)
    local role = GUI:ButtonCreate(window, "RoleButton" .. place, 0, x, y)
    GUI:WndSetSizeM(role, 240, 240)
    Make.Caption(window, "PlayerName" .. place, "", x + 20, y + 60, 200, Make.Gold, 40)
    Make.Caption(window, "PlayerLevel" .. place, "", x + 20, y + 110, 200)
    Make.Button(window, "DeleteRole" .. place, "删除", x + 60, y + 246)
    Make.Button(window, "RoleCreateButton" .. place, "新角色", x + 60, y + 130)
end
Make.Button(window, "Back", "返回", 30, height - 50)
Make.Button(window, "ResetRole", "恢复角色", width / 2 - 200, height - 50)
Make.Button(window, "EnterGame", "进入世界", width / 2 + 80, height - 50)
Make.Chosen = Make.Caption(window, "Chosen", "", width / 2 - 200, height * 0.12, 400, Make.Gold, 40)
