-- Whoever has fallen reads who did it, and chooses where he gets up. Who doesn't choose gets up on the spot after a while,
-- and in the town when he has fallen there shortly before.
Fight = Fight or {}
Fight.time = Fight.time or 0 -- seconds
local Dead, OnTheSpot, InTown = 3, 1, 2
local Patience, Shortly = 20, 600 -- seconds
local Fall = 2 -- steps in which one sees him fall
local Ways = { [OnTheSpot] = " 秒后在原地醒来", [InTown] = " 秒后在镇上醒来" }

function Fight.Step()
    Fight.time = Fight.time + 0.5
    -- What he practises, when he has chosen to in the settings: the wheel's first skill.
    CL:SetMobileTrainingSkillID(UI:Lua_SkillBarGetItemIdByPos(1) and LuaRet or 0)
    local window, isDown = GUI:WndFindWindow(0, "Fallen"), CL:GetPlayerStatus() == Dead
    Fight.downFor = isDown and (Fight.downFor or 0) + 1 or 0
    if isDown and window == 0 and Fight.downFor > Fall then
        Fight.left = Patience
        Fight.way = Fight.fellAt and Fight.time - Fight.fellAt < Shortly and InTown or OnTheSpot
        Fight.fellAt, Fight.returns = Fight.time, false
        Fight.Show()
    elseif not isDown and window ~= 0 then
        GUI:WndClose(window)
    elseif not isDown and Fight.returns then
        -- Whoever was hunting by himself, or on his way to it, and didn't choose the town goes out again.
        Fight.returns = false
        if not CL:GetPlayerAutoAttac() then
            Talk.GoHunting()
        end
    elseif window ~= 0 then
        Fight.left = Fight.left - 0.5
        GUI:WndSetTextM(GUI:WndFindChildM(window, "Left"), math.max(math.ceil(Fight.left), 0) .. Ways[Fight.way])
        if Fight.left <= 0 then
            Fight.returns = Fight.way == InTown and (CL:GetPlayerAutoAttac() or Talk.hunt ~= nil)
            if Fight.returns then -- else he runs back, when he fell on the town's own map
                CL:SetPlayerAutoAttac(false)
            end
            Fight.GetUp(0, 0, 0, 0, Fight.way)
        end
    end
end
UI:Lua_AddDelayTask("Fight.Step()", 500, 0)

function Fight.Show()
    UI:Lua_GetScreenSize()
    local width, height = 460, 220
    local window = GUI:WndCreateWnd(0, "Fallen", 0, (LuaRet[1] - width) / 2, (LuaRet[2] - height) / 2 - 40)
    GUI:WndSetSizeM(window, width, height)
    Make.Frame(window, "Frame", 1900300050, 0, 0, width, height)
    local killer = CL:GetKillerName()
    killer = type(killer) == "string" and killer or LuaRet
    Make.Words(window, "Who", type(killer) == "string" and killer ~= "" and "你被 " .. killer .. " 打倒了" or "你倒下了", 20, 28,
        width - 40, 34, 24, Make.Gold)
    Make.Words(window, "Left", Patience .. Ways[Fight.way], 20, 74, width - 40, 28, 18, Make.Ink)
    for i, way in ipairs({ { "Here", "原地起来", OnTheSpot }, { "Town", "回镇上", InTown } }) do
        GUI:WndRegistScriptEx(Make.Button(window, way[1], way[2], i * 180 - 110, 140), 1003, "Fight.GetUp", tostring(way[3]))
    end
end

function Fight.GetUp(_, _, _, _, way)
    CL:DoPlayerReliveByType(tonumber(way))
end

-- A new map says its name while it comes: until then there is nothing else to see.
local function Draw(name, light)
    if GUI:WndFindWindow(0, "Curtain") ~= 0 then
        GUI:WndClose(GUI:WndFindWindow(0, "Curtain"))
    end
    local curtain, width, height = Make.Cover("Curtain")
    GUI:WndSetCanRevMsg(curtain, false)
    Make.Stretch(GUI:ImageCreate(curtain, "Night", 1861100043, 0, 0), width, height)
    Make.Stretch(GUI:ImageCreate(curtain, "River", 1900400000, 0, 0), width, height)
    Make.Words(curtain, "Name", name, 0, height * 0.27, width, 60, 48, Make.Gold)
    GUI:SetLocalZOrder(curtain, 60)
    Fight.light = light
    GUI:WndAddTimer(curtain, 7, 40, "Fight.Lift")
end
function Fight.Lift(curtain)
    Fight.light = Fight.light - 9
    local alpha = math.min(math.max(Fight.light * 2 - 100, 0), 255)
    for _, picture in ipairs({ "Night", "River" }) do
        GUI:ImageSetAlpha(GUI:WndFindChildM(curtain, picture), alpha)
    end
    GUI:WndSetTextColorM(GUI:WndFindChildM(curtain, "Name"), GUI:MakeARGB(alpha, 255, 238, 190))
    if alpha == 0 then
        GUI:WndClose(curtain)
    end
end
Listen(LUA_EVENT_ONLOGIN, function()
    Draw("浮灯洲", 1000) -- should no map come, the interface is seen after a few seconds
end)
Listen(LUA_EVENT_ONENTERMAP, function(key)
    if key ~= Fight.map then -- else only his line was cut
        Fight.map, Fight.fellAt = key, nil
    end
    local name = CL:GetMapNameByKeyName(key)
    name = type(name) == "string" and name or LuaRet
    Draw(type(name) == "string" and name or "", 255)
end)

-- Who fights by himself may be asleep: no quest calls him away, it waits until he comes back. So does one that he took
-- a moment before. Only from one hunt of his quest to the next he is led on; who fights by hand goes there himself.
local leadsOn = false
function Fight.LeadOn() -- says the server before it tells that quest anew
    leadsOn = true
end
local function StayHere()
    if CL:GetPlayerAutoAttac() ~= leadsOn then
        CL:SetPlayerAutoQuest(0)
    end
    leadsOn = false
end
for _, news in ipairs({ LUA_EVENT_AUTOFIGHTSTART, LUA_EVENT_GETNEWQUEST, LUA_EVENT_READYQUEST, LUA_EVENT_DROPQUEST }) do
    Listen(news, StayHere)
end

-- By himself the player takes all that lies about.
Listen(LUA_EVENT_INITMAININTERFACE, function()
    CL:UpdatePickUpAllItem(true)
end)

-- An archer's plain blow is a shot.
local Archer, Shot = 4, 26
Listen(LUA_EVENT_ONENTERMAP, function()
    CL:ForbidUseNormalAttack(Archer, Shot)
end)

-- Without charms he fights with his weapon.
LuaGlobal.AutoAttcCheckDrug = true

-- A cloud device goes on with the fight that was handed over to it.
Listen(LUA_EVENT_ONENTERMAP, function()
    if CL:IsCloudClient() then
        CL:SetPlayerAutoAttac(true)
    end
end)
