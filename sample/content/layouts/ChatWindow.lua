-- The chat at the lower edge: what is said, a line to say something, and which channels are seen.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
local width = LuaRet[1] - 850
local top = -46

GUI:ImageSetAlpha(Make.Frame(window, "Frame", 1900300030, 0, top, width + 24, 130), 120) -- the world goes on behind it
local text = Make.Text(window, "ChatContentRE", 12, top + 11, width - 16, 112)
-- With heads and bubbles, or in plain lines: where the head and the bubble's arrow are, how large the head is, its first
-- picture, its frame, the badge for the level, and the room around the words.
for slot, value in ipairs({ LuaGlobal.ChatHasBubbles and 1 or 0, 6, 8, 66, 66, 1855034000, 1855034010, 1855034011, 10, 6 }) do
    GUI:WndSetUserData(text, value, slot - 1)
end
if GUI.ScrollBarVCreate then
    GUI:ScrollBarVCreate(window, "ChatScroll", 1900100104, 1900100108, 1900100100, 1900100120, width + 2, top + 4, 122)
end

GUI:ButtonCreate(window, "ChatChannelBtn", 1900340110, 0, top + 139)
local line = Make.Edit(window, "ChatInputEdit", 84, top + 138, width - 214, 200)
Make.Button(window, "SendBtn", "发送", width - 96, top + 138)
GUI:ButtonCreate(window, "ChatLock", 1903600001, width + 106, top + 142)
for i, button in ipairs({ { "BlockBtn", "屏蔽" }, { "StyleBtn", "样式" }, { "HideBtn", "收起" } }) do
    Make.Caption(window, button[1], button[2], width - 8 - 52 * i, top - 32, 48, Make.Warm)
    GUI:WndSetCanRevMsg(GUI:WndFindChildM(window, button[1]), true)
end
GUI:WndRegistScript(GUI:WndFindChildM(window, "StyleBtn"), 1003, "ChangeChatStyle")
GUI:WndRegistScript(GUI:WndFindChildM(window, "HideBtn"), 1003, "HideChat")

-- Bubbles need more room, which the box takes above it.
function SizeChat(window, hasBubbles)
    local more = hasBubbles and 180 or 0
    local function Stretch(name, x, y, width, height)
        local part = GUI:WndFindChildM(window, name)
        GUI:WndSetPosM(part, x, y - more)
        GUI:WndSetSizeM(part, width, height + more)
    end
    Stretch("Frame", 0, top, width + 24, 130)
    Stretch("ChatContentRE", 12, top + 11, width - 16, 112)
    local bar = GUI:WndFindChildM(window, "ChatScroll")
    GUI:WndSetPosM(bar, width + 2, top + 4 - more)
    GUI:WndSetSizeM(bar, 122 + more, 122 + more) -- its length comes first
    for i, name in ipairs({ "BlockBtn", "StyleBtn", "HideBtn" }) do
        GUI:WndSetPosM(GUI:WndFindChildM(window, name), width - 8 - 52 * i, top - 32 - more)
    end
    if PlaceThingsAtHand then
        PlaceThingsAtHand(more)
    end
end
SizeChat(window, LuaGlobal.ChatHasBubbles)

local switches = { { "CurrentChannel", "附近", 110 }, { "TeamChannel", "队伍", 118 }, { "FamilyChannel", "帮会", 122 },
    { "WorldChannle", "地图", 130 }, { "PrivateChannel", "私聊", 126 }, { "AllSvrChannel", "世界", 134 },
    { "CampChannel", "阵营", 138 }, { "AllChannel", "全部", 110 } }
for i, switch in ipairs(switches) do
    local x, y = width + 30 + (i - 1) % 2 * 68, top + math.floor((i - 1) / 2) * 34
    local button = GUI:ButtonCreate(window, switch[1], 1900340000 + switch[3], x, y)
    GUI:WndSetTextM(button, switch[2])
    GUI:WndSetTextColorM(button, Make.Warm)
end
