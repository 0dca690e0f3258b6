-- The ways back from the world, at its edge.
Door = {}

function Door.Open()
    local window = GUI:WndCreateWnd(0, "Door", 0, 252, 8)
    GUI:WndSetSizeM(window, 376, 38)
    local panel = GUI:WndCreateWnd(window, "Panel", 0, 0, 0)
    GUI:WndSetSizeM(panel, 376, 38)
    Make.Button(panel, "Roles", "换角色", 0, 0, "Door.ToRoles")
    Make.Button(panel, "Quit", "离开", 128, 0, "Door.Quit")
    Make.Button(panel, "Mirror", "铜镜", 256, 0, "Mirror.Open")
end

function Door.ToRoles()
    CL:QuiteToLogin()
end

function Door.Quit()
    CL:QuiteGame()
end

Listen(LUA_EVENT_ONLOGIN, Door.Open)
