-- Talk with people: the parts of its frame, and the storyteller who knows the town.
LuaGlobal.NpcTalkBkAroundImg = "1900300000,1900300001,1900300002,1900300003,1900300004,1900300005,1900300006,"
    .. "1900300007,1900300008,1903700043"

Talk = {}

-- The window is as wide as the text that came last.
function Talk.PlaceClose(window)
    GUI:WndGetSizeM(window)
    GUI:WndSetPosM(GUI:WndFindChildM(window, "Close"), LuaRet[1] - 50, 6)
end

function Talk.Storyteller()
    CL:SetTalkInfo("坐，灯还亮着。想听什么？\\n<@tales *沉钟渡的旧事>\\n<@store *请仓吏开库房>\\n"
        .. "<@ask *你想问我什么？>\\n<@bye *告辞>", 420, 163)
end

-- Whoever has the next part of the story stands in the list of quests.
LuaGlobal.TaskWindow_AutoQueryTask = 1

-- Whoever is led to the place of a hunt begins it there.
Listen(LUA_EVENT_CLICKTASKMAPLINK, function()
    Talk.isOnHunt = true
end)
Listen(LUA_EVENT_CLICKTASKNPCLINK, function()
    Talk.isOnHunt = false
end)
Listen(LUA_EVENT_AUTOMOVEEND, function()
    if Talk.isOnHunt then
        Talk.isOnHunt = false
        CL:SetPlayerAutoAttac(true)
    end
end)
