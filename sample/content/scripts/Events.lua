-- Who wants to hear of an event adds a function to its list; it gets the event's values.
Events = {}
LuaGlobal.TellsRoleTurns = false -- as long as nobody wants to hear of them

function Listen(event, call)
    LuaGlobal.TellsRoleTurns = LuaGlobal.TellsRoleTurns or event == LUA_EVENT_ROLE_TURNDIRECTION
    Events[event] = Events[event] or {}
    table.insert(Events[event], call)
end

-- The game calls this one for every event.
function OnGameLuaEvent(event)
    local values = LuaParam
    for _, call in ipairs(Events[event] or {}) do
        call(unpack(values, 1, table.maxn(values)))
    end
end

-- Frames have been slow for a minute: what is missed least goes first, one thing at a time.
function DownGraphicQuality()
    for _, switch in ipairs({ 1, 6, 7, 5, 3, 8, 2, 9 }) do
        CL:GetGraphicsQualitySetting(switch)
        if LuaRet then
            CL:SetGraphicsQualitySetting(switch, false)
            return
        end
    end
end
