-- The door of the world: where a role stands until the maps are there, and the ways back from it.
LuaGlobal.ModifyQuiteGameMethod = true

Door = {}

function Door.Open()
    local window = GUI:WndCreateWnd(0, "Door", 0, 0, 0)
    Make.Backdrop(window)
    GUI:WndMoveToParentBottom(window) -- below what stays on the screen
    local panel = GUI:WndCreateWnd(window, "Panel", 0, 0, 0)
    Make.Panel(panel, "苇桥镇", 460, 220)
    Make.Caption(panel, "Where", "你站在镇门前，灯已经点上了。", 40, 60, 380)
    Make.Button(panel, "Roles", "换角色", 90, 150, "Door.ToRoles")
    Make.Button(panel, "Quit", "离开", 250, 150, "Door.Quit")
end

function Door.ToRoles()
    CL:QuiteToLogin()
end

function Door.Quit()
    CL:QuiteGame()
end

-- 1 leads to the roles, 2 ends the game.
function OnQuiteGame(way)
    if way == 1 then
        UI:Lua_QuiteToSelectRole()
    else
        UI:Lua_QuiteGame()
    end
end

Listen(LUA_EVENT_ONLOGIN, Door.Open)
