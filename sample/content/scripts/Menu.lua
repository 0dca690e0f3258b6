-- One menu for all that doesn't stand on the screen: a round button each, in four rows with their heads. What is new
-- shows as a number at its button, and all of it at the menu's.
Menu = Menu or { news = {} }

local Rows = {
    { "自己", { "OpenSkills", "技能", 1861100120, "Menu.Run", "OnSkillWindow" },
        { "OpenPoints", "加点", 1861100620, "Forge.TogglePoints" }, { "OpenHero", "英雄", 1861100630, "Heroes.Call" },
        { "OpenGlories", "成就", 1861100640, "Glories.Open" }, { "OpenMirror", "铜镜", 1861100650, "Mirror.Open" },
        { "OpenLock", "安全锁", 1861100220, "Menu.Lock" } },
    { "同伴", { "OpenFriends", "好友", 1861100140, "Menu.Run", "OnFriendWindow" },
        { "OpenTeam", "队伍", 1861100660, "Menu.Run", "OnTeamBtn" }, { "OpenFamily", "家族", 1861100670, "Family.Open" },
        { "OpenMail", "信箱", 1861100150, "Menu.Run", "OnMailWindow" }, { "OpenRanks", "排行", 1861100680, "Heroes.Ranks" },
        { "OpenTalk", "说书人", 1861100690, "Talk.Storyteller" } },
    { "买卖", { "OpenMall", "商城", 1861100700, "Things.Open", "商城" }, { "OpenVip", "VIP", 1861100710, "Things.Open", "VIP" },
        { "OpenStall", "摆摊", 1861100720, "Trade.Stall" }, { "OpenTrade", "交易", 1861100730, "Trade.AskNearest" },
        { "OpenHouse", "宝库", 1861100740, "House.Open" }, { "OpenPayment", "充值", 1861100750, "House.Pay" } },
    { "世界", { "OpenQuests", "任务", 1861100130, "Things.Open", "任务面板" },
        { "OpenWareHouse", "库房", 1861100760, "Things.Open", "仓库" },
        { "OpenShelves", "大库房", 1861100770, "Things.Open", "高级仓库" },
        { "OpenSettings", "设置", 1861100160, "Menu.Run", "OnSettingWindow" },
        { "OpenRoles", "换角色", 1861100780, "Door.ToRoles" }, { "OpenQuit", "离开", 1861100170, "Door.Quit" } },
}

local Step, RowStep, Head = 94, 134, 66

function Menu.Toggle()
    if GUI:WndFindWindow(0, "MainMenu") ~= 0 then
        return Menu.Close()
    end
    local window, screenWidth, screenHeight = Make.Cover("MainMenu")
    GUI:WndSetIsESCClose(window, true)
    -- A tap beside it closes it.
    local veil = GUI:ImageCreate(window, "Veil", 1861100040, 0, 0)
    Make.Stretch(veil, screenWidth, screenHeight)
    GUI:ImageSetAlpha(veil, 90)
    GUI:WndSetCanRevMsg(veil, false)
    local outside = GUI:ButtonCreate(window, "Outside", 0, 0, 0)
    GUI:WndSetSizeM(outside, screenWidth, screenHeight)
    GUI:WndRegistScript(outside, 1003, "Menu.Close")
    local width, height = Head + 6 * Step + 28, 4 * RowStep + 40
    local sheet = GUI:ButtonCreate(window, "Sheet", 0, screenWidth - width - 12, 86)
    GUI:WndSetSizeM(sheet, width, height)
    Make.Frame(sheet, "Frame", 1900300050, 0, 0, width, height)
    for i, row in ipairs(Rows) do
        local y = 26 + (i - 1) * RowStep
        Make.Words(sheet, "Head" .. i, row[1], 16, y + 18, Head - 8, 32, 20, GUI:MakeARGB(255, 201, 162, 87))
        if i > 1 then
            local line = GUI:ImageCreate(sheet, "Line" .. i, 1861100041, 24, y - 13)
            Make.Stretch(line, width - 48, 1)
            GUI:ImageSetAlpha(line, 60)
        end
        for column = 2, #row do
            Menu.Add(sheet, row[column], Head + 12 + (column - 2) * Step, y)
        end
    end
end

function Menu.Add(sheet, entry, x, y)
    local id, name, picture = entry[1], entry[2], entry[3]
    Make.Words(sheet, id .. "Name", name, x, y + 70, Step, 28, 18, Make.Ink)
    local button = Make.Touchable(GUI:ButtonCreate(sheet, id, picture, x + 13, y), Step - 2, 124)
    GUI:WndRegistScriptEx(button, 1003, "Menu.Choose", entry[4] .. "," .. (entry[5] or ""))
    if Menu.news[id] then
        Menu.Badge(sheet, id .. "News", x + 60, y - 4, Menu.news[id])
    end
end

function Menu.Badge(parent, id, x, y, count)
    local disc = GUI:ImageCreate(parent, id, 1861100900, x, y)
    GUI:WndSetCanRevMsg(disc, false)
    Make.Words(disc, "Count", count > 9 and "9+" or tostring(count), 0, 0, 30, 30, 18, GUI:MakeARGB(255, 255, 255, 255))
end

function Menu.Close()
    local window = GUI:WndFindWindow(0, "MainMenu")
    if window ~= 0 then
        GUI:WndClose(window)
    end
end

Listen(LUA_EVENT_UPDATASCREENSIZE, Menu.Close) -- it was made for the other screen

-- The menu makes room for what was chosen.
function Menu.Choose(button, _, _, _, choice)
    local id = GUI:WndGetIDM(button)
    Menu.news[id] = nil
    Menu.ShowNews()
    Menu.Close()
    Menu.Begin(choice)
end

function Menu.Begin(choice)
    local call, value = choice:match("([^,]+),(.*)")
    local run = _G
    for part in call:gmatch("[^.]+") do
        run = run[part]
    end
    run(0, 0, 0, 0, value)
end

-- A link in a text does what a button here does; the campaigns have theirs on the screen.
Listen(LUA_EVENT_UILINK, function(word, id)
    if word ~= "菜单" then
        return
    elseif id == "OpenCampaigns" then
        return Family.OpenCampaigns()
    end
    for _, row in ipairs(Rows) do
        for column = 2, #row do
            if row[column][1] == id then
                Menu.Begin(row[column][4] .. "," .. (row[column][5] or ""))
            end
        end
    end
end)

function Menu.Run(_, _, _, _, command)
    CL[command](CL)
end

function Menu.Lock()
    CL:OnDefendWindow()
end

-- ---- News

function Menu.Tell(id)
    Menu.news[id] = (Menu.news[id] or 0) + 1
    Menu.ShowNews()
end

function Menu.ShowNews()
    local count, map = 0, GUI:WndFindWindow(0, "GameMainInterface,LittleMap")
    for _, one in pairs(Menu.news) do
        count = count + one
    end
    local badge = map ~= 0 and GUI:WndFindChildM(map, "MenuNews") or 0
    if badge ~= 0 then
        GUI:WndSetVisible(badge, count > 0)
        GUI:WndSetTextM(GUI:WndFindChildM(badge, "Count"), count > 9 and "9+" or tostring(count))
    end
end
Listen(LUA_EVENT_INITMAININTERFACE, Menu.ShowNews)
Listen(LUA_EVENT_ONLOGIN, function() -- the next role has its own
    Menu.news, Menu.points = {}, 0
    Menu.ShowNews()
end)
Listen(LUA_EVENT_ONNEWMAIL, function() -- the server tells that there are letters, not how many, and again on a new line
    Menu.news.OpenMail = GUI:WndFindWindow(0, "MailListWnd") == 0 and 1 or nil -- who has it open sees them come
    Menu.ShowNews()
end)
-- Points that nobody has used: there are more than before, or none any more.
Listen(LUA_EVENT_PROPERTYDATA, function(_, name, value)
    local Points = 26
    value = name == Points and tonumber(value)
    if not value or value == Menu.points then
        return
    end
    Menu.news.OpenPoints = value > (Menu.points or 0) and 1 or value > 0 and Menu.news.OpenPoints or nil
    Menu.points = value
    Menu.ShowNews()
end)
Listen(LUA_EVENT_ONFINISHACHIVE, function()
    Menu.Tell("OpenGlories")
end)
