-- The player's hero, the top lists and what there is to achieve.
Heroes = Heroes or {}
Glories = Glories or { list = {} }

-- The game asks for both.
function HeroSummon(hero)
    CL:DoSubmitForm("hero", "summon", "1")
end
function HeroQuite(hero)
    CL:DoSubmitForm("hero", "home", "1")
end

-- Nobody is left whom his window could show.
Listen(LUA_EVENT_ONHERODESTROY, function()
    local window = GUI:WndFindWindow(0, "HeroGUI")
    if window ~= 0 then
        GUI:WndClose(window)
    end
end)

-- He comes when he is called, and then shows what he has.
function Heroes.Call()
    local hero = CL:GetCurHeroGUID()
    if not hero or hero == "0" or hero == "" then
        CL:OnSummonHero()
    else
        CL:OnHeroPropWindow()
    end
end
-- His bag in place of his window, beside the player's.
function Heroes.Bag()
    GUI:WndClose(GUI:WndFindWindow(0, "HeroGUI"))
    CL:OnHeroPakageWindow()
    Things.OpenBag()
end
function Heroes.Home()
    CL:OnSummonHero()
end
-- A tap on his head: he fights, comes along or waits.
function Heroes.Order()
    CL:OnChangeHeroState()
end
local Orders = { [0] = "等", [2] = "跟", [3] = "打", [4] = "守" }
Listen(LUA_EVENT_HERO_CHANGESTATE, function(state)
    local head = GUI:WndFindChildM(GUI:WndFindWindow(0, "GameMainInterface"), "HeroHeadInfo")
    GUI:WndSetTextM(GUI:WndFindChildM(head, "OrderName"), Orders[state] or "")
end)
-- At what the chosen player wears.
Listen(LUA_EVENT_CHOOSEPLAYER, function(kind)
    if Heroes.look then
        GUI:WndSetVisible(Heroes.look, kind == 0)
    end
end)
function Heroes.Look(button)
    UI:Lua_LogicLookInfo(GUI:WndGetText(GUI:WndFindChildM(GUI:WndGetParentM(button), "RoleName")))
end
function Heroes.Ranks()
    CL:OnOpenTop()
end

-- ---- Achievements: number, state, kind, its name, name, what to do. State 2 can be claimed, 0 has been.

Listen(LUA_EVENT_ONACHIVELIST, function(list)
    Glories.list = list
    Glories.Show()
end)

Listen(LUA_EVENT_ONLOGIN, function() -- the next role has its own
    Glories.list = {}
end)

function Glories.Open()
    CL:GetGloryList()
    UI:Lua_GenForm("Glories") -- one that lies below others gives way to it
end

function Glories.Show()
    local window = GUI:WndFindWindow(0, "Glories")
    if window == 0 then
        return
    end
    for row = 1, 6 do
        local glory = Glories.list[row]
        for _, name in ipairs({ "Row", "Name", "Desc", "Claim" }) do
            GUI:WndSetVisible(GUI:WndFindChildM(window, name .. row), glory ~= nil)
        end
        if glory then
            GUI:WndSetTextM(GUI:WndFindChildM(window, "Name" .. row), glory[5] or "")
            GUI:WndSetTextM(GUI:WndFindChildM(window, "Desc" .. row), glory[6] or "")
            local claim = GUI:WndFindChildM(window, "Claim" .. row)
            GUI:WndSetTextM(claim, glory[2] == 0 and "已领" or glory[2] == 1 and "未完成" or "领取")
            GUI:WndSetEnableM(claim, glory[2] > 1)
            GUI:WndClearScript(claim, 1003)
            GUI:WndRegistScriptEx(claim, 1003, "Glories.Claim", tostring(glory[1]))
        end
    end
end

function Glories.Claim(_, _, _, _, id)
    CL:GetGloryAward(tonumber(id))
end
