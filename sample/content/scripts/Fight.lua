-- Whoever has fallen gets up on the spot after a while.
function GetUp()
    CL:DoPlayerReliveByType(1)
end
UI:Lua_AddDelayTask("GetUp()", 5000, 0)

-- By himself the player takes all that lies about.
Listen(LUA_EVENT_INITMAININTERFACE, function()
    CL:UpdatePickUpAllItem(true)
end)

-- Without charms he fights with his weapon.
LuaGlobal.AutoAttcCheckDrug = true

-- A cloud device goes on with the fight that was handed over to it.
Listen(LUA_EVENT_ONENTERMAP, function()
    if CL:IsCloudClient() then
        CL:SetPlayerAutoAttac(true)
    end
end)
