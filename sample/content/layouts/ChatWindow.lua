-- The whole chat, at the left side: which channels are seen, what is said, and a line to say something. The game puts its
-- corner 290 from the left and 139 above the lower edge.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
local left, top, width, height = -280, 139 - LuaRet[2] + 104, 580, LuaRet[2] - 118
GUI:WndSetVisible(window, false) -- folded at first

local ground = GUI:ButtonCreate(window, "Ground", 0, left, top) -- the world behind it gets no presses
GUI:WndSetSizeM(ground, width, height)
Make.Frame(window, "Frame", 1900300050, left, top, width, height)

local function Small(id, text, x, call)
    local button = Make.Touchable(GUI:ButtonCreate(window, id, 1931800016, left + x, top + 12), 92, 56)
    GUI:WndSetTextM(button, text)
    GUI:WndSetTextColorM(button, Make.Warm)
    if call then
        GUI:WndRegistScript(button, 1003, call)
    end
end
Make.Words(window, "Title", "聊天", left + 20, top + 12, 60, 42, 22, Make.Gold)
Make.Words(window, "SeenChannels", "亮着的频道看得见", left + 88, top + 12, 156, 42, 18, Make.Faint)
Small("BlockBtn", "屏蔽", 250)
Small("StyleBtn", "样式", 344, "ChangeChatStyle")
Make.Touchable(GUI:ButtonCreate(window, "ChatLock", 1903600001, left + 446, top + 20), 60, 56)
GUI:WndRegistScript(Make.Close(window, "HideBtn", left + width - 48, top + 20), 1003, "HideChat")

for i, switch in ipairs({ { "CurrentChannel", "附近", 110 }, { "TeamChannel", "队伍", 118 }, { "FamilyChannel", "家族", 122 },
    { "WorldChannle", "地图", 130 }, { "PrivateChannel", "私聊", 126 }, { "AllSvrChannel", "世界", 134 },
    { "CampChannel", "阵营", 138 }, { "AllChannel", "全部", 110 } }) do
    local x = left + 16 + (i - 1) * 69
    local button = Make.Touchable(GUI:ButtonCreate(window, switch[1], 1900340000 + switch[3], x, top + 62), 68, 56)
    GUI:WndSetTextM(button, switch[2])
    GUI:WndSetTextColorM(button, Make.Warm)
end

local text = Make.Text(window, "ChatContentRE", left + 18, top + 118, width - 60, height - 188)
-- With heads and bubbles, or in plain lines: where the head and the bubble's arrow are, how large the head is, its first
-- picture, its frame, the badge for the level, and the room around the words.
for slot, value in ipairs({ LuaGlobal.ChatHasBubbles and 1 or 0, 6, 8, 66, 66, 1855034000, 1855034010, 1855034011, 10, 6 }) do
    GUI:WndSetUserData(text, value, slot - 1)
end
if GUI.ScrollBarVCreate then
    GUI:ScrollBarVCreate(window, "ChatScroll", 1900100104, 1900100108, 1900100100, 1900100120, left + width - 36, top + 116,
        height - 184)
end

local below = top + height - 58
GUI:ButtonCreate(window, "ChatChannelBtn", 1900340110, left + 14, below)
Make.Edit(window, "ChatInputEdit", left + 98, below + 7, width - 252, 200)
Make.Button(window, "SendBtn", "发送", left + width - 134, below + 7)
