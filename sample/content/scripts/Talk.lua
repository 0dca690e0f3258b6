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

-- Between the stones that have copper nobody hunts: he came to dig.
function Talk.IsAtMine()
    local x, y = CL:GetPlayerSelfPropBase(5) and LuaRet, CL:GetPlayerSelfPropBase(6) and LuaRet
    return x and y and x > 90 and x < 102 and y > 84 and y < 96
end

-- Whoever is led to the place of a hunt begins it there, not at a gate on the way, and keeps to it: elsewhere there is
-- other prey.
local NearThePlace, Everywhere = 12, 5000 -- tiles
Listen(LUA_EVENT_ONENTERMAP, function(key)
    Talk.map = key
end)
Listen(LUA_EVENT_CLICKTASKMAPLINK, function(map)
    Talk.hunt = map
end)
Listen(LUA_EVENT_CLICKTASKNPCLINK, function()
    Talk.hunt = nil
end)
Listen(LUA_EVENT_AUTOMOVEEND, function()
    if Talk.hunt and Talk.hunt == Talk.map then
        Talk.hunt = nil
        CL:SetAutoAttackMonsterDetectionRange(NearThePlace)
        CL:SetPlayerAutoAttac(not Talk.IsAtMine())
    end
end)
for _, ends in ipairs({ LUA_EVENT_AUTOFIGHTEND, LUA_EVENT_AUTOATTACSTOP }) do
    Listen(ends, function()
        CL:SetAutoAttackMonsterDetectionRange(Everywhere)
    end)
end
