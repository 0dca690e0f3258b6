-- The chat at the lower edge: what is said, a line to say something, and which channels are seen.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
local width = LuaRet[1] - 452
local top = -46

Make.Frame(window, "Frame", 1900300030, 0, top, width + 24, 130)
local text = Make.Text(window, "ChatContentRE", 12, top + 11, width - 16, 135)
if GUI.ScrollBarVCreate then
    GUI:ScrollBarVCreate(window, "ChatScroll", 1900100104, 1900100108, 1900100100, 1900100120, width + 2, top + 4, 122)
end

GUI:ButtonCreate(window, "ChatChannelBtn", 1900340110, 0, top + 139)
local line = Make.Edit(window, "ChatInputEdit", 84, top + 138, width - 214, 200)
Make.Button(window, "SendBtn", "发送", width - 96, top + 138)

local switches = { { "CurrentChannel", "附近", 110 }, { "TeamChannel", "队伍", 118 }, { "FamilyChannel", "帮会", 122 },
    { "WorldChannle", "地图", 130 }, { "PrivateChannel", "私聊", 126 }, { "AllSvrChannel", "世界", 134 },
    { "CampChannel", "阵营", 138 }, { "AllChannel", "全部", 110 } }
for i, switch in ipairs(switches) do
    local x, y = width + 30 + (i - 1) % 2 * 68, top + math.floor((i - 1) / 2) * 34
    local button = GUI:ButtonCreate(window, switch[1], 1900340000 + switch[3], x, y)
    GUI:WndSetTextM(button, switch[2])
    GUI:WndSetTextColorM(button, Make.Warm)
end
