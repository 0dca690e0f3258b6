-- The second script: what always runs.

-- Once a second. The desktop gets a button for the forge as soon as it is there.
Seconds = 0
function EverySecond()
    Seconds = Seconds + 1
    print("the scripts run for " .. Seconds .. " s")
    if GUI:WndFindWindow(0, "OpenBag") ~= 0 and GUI:WndFindWindow(0, "OpenForge") == 0 then
        local button = GUI:ButtonCreate(0, "OpenForge", 1900340224, 160, 660)
        GUI:WndSetTextM(button, "锻炉")
        GUI:WndRegistScript(button, 1003, "OpenForge")
    end
end
UI:Lua_AddDelayTask("EverySecond()", 1000, 0)

function OpenForge()
    UI:Lua_GenForm("SampleForge")
end

-- A window that a script has built tells the game, and the game tells the scripts.
Listen(LUA_EVENT_WNDLOADLAYOUT, function(name)
    print(name .. " is open")
end)
