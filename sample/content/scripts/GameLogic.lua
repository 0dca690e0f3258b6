-- The second script: what always runs.

-- A window that is touched comes to the front, and those that allow it can be moved.
LuaGlobal.SupportWindowMove = true

-- Once a second. The desktop gets a button for the forge as soon as it is there.
function EverySecond()
    if GUI:WndFindWindow(0, "OpenBag") ~= 0 and GUI:WndFindWindow(0, "OpenForge") == 0 then
        local button = GUI:ButtonCreate(0, "OpenForge", 1900340224, 0, 0)
        PlaceForge()
        GUI:WndSetTextM(button, "锻炉")
        GUI:WndRegistScript(button, 1003, "OpenForge")
    end
end
UI:Lua_AddDelayTask("EverySecond()", 1000, 0)

-- Above the screen's lower edge, wherever that is.
function PlaceForge()
    UI:Lua_GetScreenHeight()
    GUI:WndSetPosM(GUI:WndFindWindow(0, "OpenForge"), 160, LuaRet - 60)
end
Listen(LUA_EVENT_UPDATASCREENSIZE, function()
    PlaceForge()
    if SampleForge then
        SampleForge.Centre()
    end
end)

function OpenForge()
    UI:Lua_GenForm("SampleForge")
end

-- A window that a script has built tells the game, and the game tells the scripts.
Listen(LUA_EVENT_WNDLOADLAYOUT, function(name)
    print(name .. " is open")
end)
