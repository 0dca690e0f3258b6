-- Talk with people: the parts of its frame, and the storyteller who knows the town.
LuaGlobal.NpcTalkBkAroundImg = "1900300000,1900300001,1900300002,1900300003,1900300004,1900300005,1900300006,"
    .. "1900300007,1900300008,1903700043"

Talk = Talk or {}

-- The window is as wide as the text that came last.
function Talk.Place(window)
    GUI:WndGetSizeM(window)
    local width = LuaRet[1]
    GUI:WndSetPosM(GUI:WndFindChildM(window, "Close"), width - 50, 6)
    GUI:WndSetPosM(GUI:WndFindChildM(window, "Plaque"), (width - 300) / 2, -32)
    GUI:WndSetPosM(GUI:WndFindChildM(window, "NpcName"), (width - 300) / 2, -19)
end

function Talk.Storyteller()
    CL:SetTalkInfo("坐，灯还亮着。想听什么？\\n<@tales *沉钟渡的旧事>\\n<@store *请仓吏开库房>\\n"
        .. "<@ask *你想问我什么？>\\n<@bye *告辞>", 420, 163)
    GUI:WndSetTextM(GUI:WndFindWindow(0, "NpcTalk,NpcName"), "闻先生") -- he isn't in sight
end

-- A quest's window is as high as what it says, once that has its places.
local QuestWidth, MostOfQuest = 366, 420
Listen(LUA_EVENT_NPCQUEST, function()
    local window = GUI:WndFindWindow(0, "TaskOperationDlg")
    if window ~= 0 then
        Talk.SizeQuest(GUI:WndFindChildM(window, "TaskOpDisplayArea"), MostOfQuest)
        GUI:WndAddTimer(window, 1, 1, "Talk.FitQuest")
    end
end)

-- What lies behind it can't be pressed.
function Talk.SizeQuest(area, height)
    GUI:WndSetSizeM(area, QuestWidth, height)
    GUI:WndSetViewPortSize(area, QuestWidth, height)
end

function Talk.FitQuest(window)
    GUI:WndDelTimer(window, 1)
    local area, seen = GUI:WndFindChildM(window, "TaskOpDisplayArea"), 0
    for _, id in ipairs({ "Description", "GoalDescrip", "Coins", "Exp", "Item1", "Item7" }) do
        local part = GUI:WndFindChildM(area, id)
        if GUI:WndGetVisible(part) then
            GUI:WndGetPosM(part)
            local y = LuaRet[2]
            GUI:WndGetSizeM(part)
            seen = math.max(seen, y + LuaRet[2])
        end
    end
    seen = math.min(seen, MostOfQuest)
    Talk.SizeQuest(area, seen)
    local width, height = 440, seen + 130
    UI:Lua_GetScreenSize()
    GUI:WndSetPosM(window, (LuaRet[1] - width) / 2, (LuaRet[2] - height) / 2)
    GUI:WndSetSizeM(window, width, height)
    GUI:WndSetSizeM(GUI:WndFindChildM(window, "Frame"), width, height)
    for _, id in ipairs({ "Confirm", "Finish", "FinishDisable", "Cancel" }) do
        local button = GUI:WndFindChildM(window, id)
        GUI:WndGetPosM(button)
        GUI:WndSetPosM(button, LuaRet[1], height - 66)
    end
end

-- Whoever has the next part of the story stands in the list of quests.
LuaGlobal.TaskWindow_AutoQueryTask = 1

function Talk.IsBeside(place, tiles)
    local x, y = CL:GetPlayerSelfPropBase(5) and LuaRet or 0, CL:GetPlayerSelfPropBase(6) and LuaRet or 0
    return place.map == Talk.map and math.abs(x - place.x) <= tiles and math.abs(y - place.y) <= tiles
end
function Talk.IsAtHunt(tiles)
    for _, hunt in ipairs(Hunts) do
        if Talk.IsBeside(hunt, tiles) then
            return true
        end
    end
    return false
end

-- Whoever is led to the place of a hunt begins it there, not at a gate on the way or where he was sent meanwhile. He
-- keeps to it, as does who begins there by himself: elsewhere there is other prey.
local Beside, NearThePlace, Everywhere = 3, 12, 5000 -- tiles
Listen(LUA_EVENT_ONENTERMAP, function(key)
    Talk.map = key
end)
Listen(LUA_EVENT_CLICKTASKMAPLINK, function(map, x, y)
    Talk.task = { map = map, x = tonumber(x) or 0, y = tonumber(y) or 0 }
    Talk.hunt = Talk.task
end)
Listen(LUA_EVENT_CLICKTASKNPCLINK, function()
    Talk.task, Talk.hunt = nil, nil
end)
Listen(LUA_EVENT_AUTOMOVEEND, function()
    local hunt = Talk.hunt
    if hunt and hunt.map == Talk.map then
        Talk.hunt = nil
        if Talk.IsBeside(hunt, Beside) and Talk.IsAtHunt(Beside) then
            CL:SetPlayerAutoAttac(true)
        end
    end
end)
Listen(LUA_EVENT_AUTOFIGHTSTART, function()
    if Talk.task and not Talk.IsBeside(Talk.task, NearThePlace) then
        Talk.task = nil -- he has chosen another hunt
    end
    CL:SetAutoAttackMonsterDetectionRange(Talk.IsAtHunt(NearThePlace) and NearThePlace or Everywhere)
    Talk.fruitless = 0
end)

-- Where nothing comes any more, as on the bridge when it is quiet again, he looks farther.
local Patience = 600 -- seconds
function Talk.LookAround()
    local experience, isAway = CL:GetPlayerSelfProperty64(0) and LuaRet, GUI:WndFindWindow(0, "NetMessageBox") ~= 0
    Talk.fruitless = experience == Talk.experience and not isAway and (Talk.fruitless or 0) + 10 or 0
    Talk.experience = experience
    if Talk.fruitless >= Patience and CL:GetPlayerAutoAttac() then
        Talk.fruitless = 0
        CL:SetAutoAttackMonsterDetectionRange(Everywhere)
    end
end
UI:Lua_AddDelayTask("Talk.LookAround()", 10000, 0)

-- To the hunt of his task, but once: who falls there again is no match for it yet. Else to one that he is a match for.
function Talk.GoHunting()
    local level = CL:GetPlayerSelfPropBase(18) and LuaRet or 1
    local hunt = Talk.task
    for _, other in ipairs(Talk.task and {} or Hunts) do
        if (other.level or math.huge) <= level and (not hunt or other.level > hunt.level) then
            hunt = other
        end
    end
    Talk.hunt, Talk.task = hunt, nil
    CL:AutoRunByPos(hunt.map, hunt.x, hunt.y)
end
