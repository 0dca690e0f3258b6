-- Who wants to hear of an event adds a function to its list; it gets the event's values.
Events = {}

function Listen(event, call)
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
