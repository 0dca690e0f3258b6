-- The ways back from the world.
Door = Door or {}

function Door.ToRoles()
    CL:QuiteToLogin()
end

function Door.Quit()
    CL:QuiteGame()
end
