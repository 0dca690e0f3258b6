-- The channels that one can speak in.
local window = LuaGlobal.AttachPartent
local choices = { { "CurBtn", "附近", 110 }, { "TeamBtn", "队伍", 118 }, { "FamilyBtn", "家族", 122 },
    { "WorldBtn", "地图", 130 }, { "SpeakerBtn", "喇叭", 114 }, { "PrivacyBtn", "私聊", 126 },
    { "AllServerBtn", "世界", 134 }, { "CampBtn", "阵营", 138 } }
for i, choice in ipairs(choices) do
    local button = GUI:ButtonCreate(window, "ChannelBar_" .. choice[1], 1900340000 + choice[3], 0, (i - 1) * 52)
    GUI:WndSetTextM(button, choice[2])
    GUI:WndSetTextColorM(button, Make.Warm)
end
