-- What the main interface asks of the scripts.
LuaGlobal.AutoUseSkillClickTick = 300
LuaGlobal.MultiHPZeroImageID = 1861100400
LuaGlobal.LittleMapTeammateMark = 1859900012
for _, bar in ipairs({ 0xffe0503a, 0xffe89a3c, 0xff8fc45a, 0xff4aa8c8 }) do
    CL:AddMultiHPColor(bar, 0xfff6e2a8)
end

-- Whom the player's blows may hit.
local Modes = { [0] = "全体", "和平", "组队", "家族", "善恶", "同盟" }
function GetAttacModeBtnText(mode)
    return Modes[mode] or Modes[0]
end
function GetNextAttacModeBtnText(mode)
    return (mode + 1) % 6
end
function OnSetAttacMode(mode, before)
end

-- The map's corners are round. What else the sample has to open stands below the head of whom the player has chosen.
Hud = { Openers = { "OpenPackage", "OpenWorn", "OpenWareHouse", "OpenShelves", "OpenTalk", "OpenToys",
    "OpenTrade", "OpenStall", "OpenMall", "OpenVip", "OpenQuests", "OpenFamily", "OpenCampaign",
    "OpenPoints", "OpenHouse", "OpenPayment", "OpenFriends", "OpenTeam", "OpenMail",
    "OpenHero", "OpenRanks", "OpenGlories" } }
function Hud.Arrange()
    CL:SetLittleMapMaskImage(1861100021, 0, 0)
    local panel = GUI:WndFindWindow(0, "Door")
    if panel ~= 0 then
        GUI:WndSetPosM(panel, 322, 88)
        GUI:WndSetSizeM(panel, 168, 24)
        panel = GUI:WndFindChildM(panel, "Panel")
        GUI:WndSetSizeM(panel, 168, 24)
        for i, name in ipairs({ "Roles", "Quit", "Mirror" }) do
            Hud.Shrink(GUI:WndFindChildM(panel, name), (i - 1) * 56, 0)
        end
    end
    local place = 3
    for _, name in ipairs(Hud.Openers) do
        local button = GUI:WndFindWindow(0, name)
        if button ~= 0 then
            Hud.Shrink(button, 322 + place % 13 * 56, 88 + math.floor(place / 13) * 27)
            place = place + 1
        end
    end
end
function Hud.Shrink(button, x, y)
    if button ~= 0 then
        GUI:WndSetImageID(button, 1900340228)
        GUI:WndSetFontSize(button, 14)
        GUI:WndSetPosM(button, x, y)
    end
end
Listen(LUA_EVENT_INITMAININTERFACE, Hud.Arrange)
Listen(LUA_EVENT_ONLOGIN, Hud.Arrange)

-- The forms of the security lock: up to the old password, the new one, and that again.
Lock = {}
function Lock.Form(title, fields)
    local window = LuaGlobal.AttachPartent
    local width, height = 460, 170 + fields * 56
    Make.Panel(window, title, width, height)
    Make.Caption(window, "Desc", "", 20, 40, width - 40, Make.Ink)
    local names = fields == 3 and { "O", "", "C" } or { "", "C" }
    for i = 1, fields do
        local y = 34 + i * 56
        Make.Caption(window, "Password" .. names[i], "", 24, y, 130, Make.Gold)
        Make.Field(window, "EditPassword" .. names[i], 172, y + 2, 240, 20)
    end
    Make.Button(window, "Cancel", "取消", 96, height - 62)
    Make.Button(window, "Ok", "确定", 252, height - 62)
    GUI:ButtonCreate(window, "Close", 1906300005, width - 42, 14)
end
LuaGlobal.BigMapShowBossReliveTime = true
