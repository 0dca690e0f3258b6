-- The second script: what always runs.

-- A window that is touched comes to the front, and those that allow it can be moved.
LuaGlobal.SupportWindowMove = true

-- Texts are as wide as their letters really are.
LuaGlobal.CorrectFontWidth = true

-- The chat has every channel, names them in its lines, and knows faces.
LuaGlobal.ChatWindowShowAllSvrChannel = true
LuaGlobal.ChatWindowShowCampChannel = true
LuaGlobal.ChatContentShowChannelName = true
CL:SetEnableUseChatFace(true)

-- Once a second. The desktop gets a button for each window that scripts build as soon as it is there.
local Openers = { { "OpenForge", "锻炉", "SampleForge" }, { "OpenTalk", "夜话", "SampleTalk" } }
function EverySecond()
    if GUI:WndFindWindow(0, "OpenBag") ~= 0 and GUI:WndFindWindow(0, "OpenForge") == 0 then
        for _, opener in ipairs(Openers) do
            local button = GUI:ButtonCreate(0, opener[1], 1900340224, 0, 0)
            GUI:WndSetTextM(button, opener[2])
            GUI:WndRegistScriptEx(button, 1003, "OpenSample", opener[3])
        end
        PlaceOpeners()
    end
end
UI:Lua_AddDelayTask("EverySecond()", 1000, 0)

function OpenSample(_, _, _, _, name)
    UI:Lua_GenForm(name)
end

-- Above the screen's lower edge, wherever that is.
function PlaceOpeners()
    UI:Lua_GetScreenHeight()
    local height = LuaRet
    for i, opener in ipairs(Openers) do
        GUI:WndSetPosM(GUI:WndFindWindow(0, opener[1]), 24 + i * 136, height - 60)
    end
end
Listen(LUA_EVENT_UPDATASCREENSIZE, function()
    PlaceOpeners()
    if SampleForge then
        SampleForge.Centre()
    end
end)

-- A window that a script has built tells the game, and the game tells the scripts.
Listen(LUA_EVENT_WNDLOADLAYOUT, function(name)
    print(name .. " is open")
end)
