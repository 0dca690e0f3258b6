-- What the main interface asks of the scripts.
LuaGlobal.AutoUseSkillClickTick = 300
LuaGlobal.MultiHPZeroImageID = 1861100400
LuaGlobal.LittleMapTeammateMark = 1859900012
LuaGlobal.TaskWindowUseNewLine = true
LuaGlobal.TaskWindow_TextPrefix = ""
LuaGlobal.OtherRoleHeadInfoClickUseSize = true -- a finger needs more than the portrait
for _, bar in ipairs({ 0xffe0503a, 0xffe89a3c, 0xff8fc45a, 0xff4aa8c8 }) do
    CL:AddMultiHPColor(bar, 0xfff6e2a8)
end

-- Whom the player's blows may hit.
local Modes = { [0] = "全体模式", "和平模式", "组队模式", "家族模式", "善恶模式", "同盟模式" }
function GetAttacModeBtnText(mode)
    return Modes[mode] or Modes[0]
end
function GetNextAttacModeBtnText(mode)
    return (mode + 1) % 6
end
function OnSetAttacMode(mode, before)
end

-- ---- The main screen. The left thumb has the stick, the right one what fights; the middle belongs to the world.
Hud = Hud or {}

local function Part(path)
    return GUI:WndFindWindow(0, "GameMainInterface," .. path)
end

function Hud.Arrange()
    CL:SetLittleMapMaskImage(1861100021, 0, 0)
    GUI:WndSetPosM(Part("EquimentNoticWindow"), 312, 18)
    GUI:WndSetVisible(Part("DefendIcon"), false) -- the menu has it
    CL:UpdateRockerWndAlpha(80)
    UI:Lua_GetScreenSize()
    local width, said = LuaRet[1], Part("SysMsgWindow")
    GUI:WndSetPosM(said, width / 2 - 170, -4)
    Make.Stretch(GUI:ImageCreate(said, "Back", 1861100040, 0, 0), 1, 1)
    GUI:WndSetVisible(GUI:WndFindChildM(said, "Back"), false)
    GUI:WndRegistScript(GUI:WndFindChildM(said, "Back"), 1013, "PlaceNotice") -- it comes or goes
    -- What runs along the top passes between the player's head and the map, below the buttons.
    local line = Part("SysAnnWindow")
    local left = math.max(318, (width - 800) / 2)
    local length = math.min(800, width - 226 - left)
    GUI:WndSetPosM(line, left, 76)
    GUI:WndSetSizeM(line, length, 40)
    GUI:WndSetSizeM(GUI:WndFindChildM(line, "BackImage"), length, 32)
    for _, name in ipairs({ "HideBtn", "ShowBtn" }) do
        Make.Touchable(GUI:WndFindChildM(Part("TeamMemberWindow"), name), 64, 54)
    end
    local talks = Part("FriendChatMinWnd")
    for i = 0, 4 do
        GUI:WndSetPosM(GUI:WndFindChildM(talks, "Btn_" .. i), 0, -48 * i)
    end
    GUI:WndSetPosM(GUI:WndFindChildM(talks, "UpBtn"), 124, -48)
    GUI:WndSetPosM(GUI:WndFindChildM(talks, "DownBtn"), 124, 0)
    for channel, colour in pairs({ [2] = { 190, 154, 255 }, [3] = { 228, 164, 96 }, [4] = { 255, 156, 146 } }) do
        CL:InitChannelTextColor(channel, colour[1], colour[2], colour[3], 255) -- team, family, map: light on dark ground
    end
    ShowChat(false)
    local seen = { Part("ChatWindow"), Part("RockerWnd2") }
    for row = 1, 3 do
        seen[row + 2] = Part("TaskWindow,ClipWnd,singleTaskClipWnd" .. row)
    end
    for _, window in ipairs(seen) do
        GUI:WndRegistScript(window, 1013, "Hud.Soon") -- it comes or goes
    end
    Hud.Step()
end
Listen(LUA_EVENT_INITMAININTERFACE, Hud.Arrange)

-- What comes and goes at the left edge stands one below the other: the hero, the quests, the team.
local function Place(window, y, x)
    x = x or 10
    GUI:WndGetPosM(window)
    if window ~= 0 and (LuaRet[1] ~= x or LuaRet[2] ~= y) then
        GUI:WndSetPosM(window, x, y)
    end
end
function Hud.Stack()
    local y, hero, quests = 162, Part("HeroHeadInfo"), Part("TaskWindow")
    local beside = GUI:WndGetVisible(Part("ChatWindow")) and 604 -- where the open chat ends
    if hero ~= 0 and GUI:WndGetVisible(hero) then
        Place(hero, y, beside)
        y = y + 62
    end
    if quests == 0 then
        return
    end
    Place(quests, y)
    local clip, height = GUI:WndFindChildM(quests, "ClipWnd"), 0
    for row = 1, 3 do
        local quest = GUI:WndFindChildM(clip, "singleTaskClipWnd" .. row)
        if not GUI:WndGetVisible(quest) then
            break
        end
        -- As high as its text: where the last line begins, that line, and the edges.
        local own = GUI:RichEditGetCurPosY(GUI:WndFindChildM(quest, "singleEdit" .. row)) + 26 + 14
        Place(quest, height, 0)
        for _, part in ipairs({ quest, GUI:WndFindChildM(quest, "Back"), GUI:WndFindChildM(quest, "singleBtn" .. row) }) do
            GUI:WndSetSizeM(part, 270, own)
        end
        height = height + own + 6
    end
    for _, window in ipairs({ quests, clip }) do -- the world below them gets its presses
        GUI:WndSetSizeM(window, 270, height)
    end
    y = y + height
    Place(Part("TeamMemberWindow"), math.min(y, 290), beside)
end

-- The name of the window that lies over all others, none over the bare main screen.
local Own = { Notice = true, Curtain = true, LinkedItem = true, OtherRoleHeadInfo = true, GameMainInterface = true }
function Hud.TopWindow()
    local top
    GUI:WndGetChildWnd(0)
    for _, child in ipairs(LuaRet) do
        local name = GUI:WndGetIDM(child[2])
        if not Own[name] and GUI:WndGetVisible(child[2]) and GUI:WndIsLive(child[2]) then
            top = name
        end
    end
    return top
end

-- Talks that are put away stand above the folded chat, or beside the open one.
function Hud.PlaceTalks()
    UI:Lua_GetScreenSize()
    local width, height = LuaRet[1], LuaRet[2]
    local isOpen = GUI:WndGetVisible(Part("ChatWindow"))
    GUI:WndSetPosM(Part("FriendChatMinWnd"), isOpen and 602 or 324, height - 160)
    -- A narrow screen has no room for both between the chat and the potions.
    GUI:WndSetPosM(Part("GameMainBar,QuickNpcTalk"), isOpen and 734 or width / 2 - 130, height - (isOpen and 232 or 172))
    GUI:WndSetPosM(Part("AutoPathWnd"), isOpen and 734 or width / 2 - 130, height - (isOpen and 284 or 224))
end

-- A switch of the settings, by its number.
function Hud.IsChosen(switch)
    return CL:GetBasicSetting(switch) and LuaRet
end

-- What lies where the chat opens.
function Hud.Cover(isOpen)
    for _, covered in ipairs({ "RockerWnd", "GamePad", "MobileBuffPanel" }) do
        GUI:WndSetVisible(Part(covered), not isOpen)
    end
    local hasTwo = Hud.IsChosen(20) and Hud.IsChosen(22) -- the second stick is there only when both stay
    GUI:WndSetVisible(Part("RockerWnd2"), not isOpen and hasTwo)
end

-- Empty cells beside the skills are seen only while something could be put there.
local Filled, Empty = 1861100033, 0
function Hud.ShowCells()
    local canPut = GUI:WndFindWindow(0, "Package") ~= 0 or GUI:WndFindWindow(0, "RoleGUI") ~= 0
    for slot = 20, 23 do
        local cell = Part("SkillBar2,Skill" .. slot)
        local holds = cell ~= 0 and GUI:ItemCtrlGetGUIDataPropByType(cell, 3) and LuaRet ~= 0
        local picture = (holds or canPut) and Filled or Empty
        if cell ~= 0 and GUI:ItemCtrlGetBackImageID(cell) ~= picture then
            GUI:ItemCtrlSetBackImageID(cell, picture)
        end
    end
end

function Hud.Step()
    Hud.isDue = false
    if GUI:WndFindWindow(0, "GameMainInterface") ~= 0 then
        Hud.Stack()
        Hud.ShowCells()
        GUI:WndSetVisible(Part("GameMainBar,RideHorse"), CL:GetPlayerSelfEquipGUID(16) ~= "")
        Hud.PlaceTalks()
        Hud.Cover(GUI:WndGetVisible(Part("ChatWindow"))) -- not only ShowChat opens it
        local map = Part("LittleMap,LittleMapBack")
        GUI:WndSetVisible(Part("DownLoadWnd"), map ~= 0 and GUI:WndGetVisible(map))
    end
end

-- Once for all that changes together.
function Hud.Soon()
    if not Hud.isDue then
        Hud.isDue = true
        UI:Lua_AddDelayTask("Hud.Step()", 200, 1)
    end
end
for _, event in ipairs({ LUA_EVENT_OPENPAKAGEGUI, LUA_EVENT_CLOSEPACKAGEGUI, LUA_EVENT_OPENROLEGUI, LUA_EVENT_CLOSEROLEGUI,
    LUA_EVENT_ONHEROCREATE, LUA_EVENT_ONHERODESTROY, LUA_EVENT_LITTLEMAPSIZECHANGE, LUA_EVENT_ITEMCTRLIN,
    LUA_EVENT_ITEMCTRLOUT }) do
    Listen(event, Hud.Soon)
end

-- Stories and old prices are read on dark ground; the names of quests are gold, and the ground behind lines of the system,
-- to the map and to all servers is calm.
CL:SetColorTableData(4, 255, 214, 130, 255)
CL:SetColorTableData(19, 222, 190, 150, 255)
CL:SetColorTableData(15, 158, 156, 150, 255)
CL:SetColorTableData(21, 158, 156, 150, 255)
CL:SetColorTableData(23, 96, 52, 34, 200)
CL:SetColorTableData(24, 74, 62, 26, 200)
CL:SetColorTableData(25, 72, 38, 92, 200)

-- The forms of the security lock: up to the old password, the new one, and that again.
Lock = Lock or {}
function Lock.Form(title, fields)
    local window = LuaGlobal.AttachPartent
    local width, height = 500, 166 + fields * 56
    Make.Panel(window, title, width, height)
    Make.Caption(window, "Desc", "", 20, 50, width - 40, Make.Ink)
    local names = fields == 3 and { "O", "", "C" } or { "", "C" }
    for i = 1, fields do
        local y = 50 + i * 56
        Make.Label(window, "Password" .. names[i], "", 34, y, 126, Make.Gold)
        Make.Field(window, "EditPassword" .. names[i], 172, y, 240, 20)
    end
    Make.Foot(window, { { "Cancel", "取消" }, { "Ok", "确定" } })
    Make.OnEnter(window, "Ok")
    Make.Close(window, "Close", width - 42)
end
LuaGlobal.BigMapShowBossReliveTime = true
