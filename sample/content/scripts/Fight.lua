-- Whoever has fallen gets up on the spot after a while.
function GetUp()
    CL:DoPlayerReliveByType(1)
end
UI:Lua_AddDelayTask("GetUp()", 5000, 0)
