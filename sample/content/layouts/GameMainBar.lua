-- The lower edge: experience all along it, and the bag and the player himself within the right thumb's reach. What else
-- there is stands in the menu.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
local width, height = LuaRet[1], LuaRet[2]
for _, line in ipairs({ { "ExpBack", 1861100040, 7 }, { "PlayerEXPNew", 1861100041, 5 } }) do
    local picture = GUI:ImageCreate(window, line[1], line[2], 0, height - line[3])
    Make.Stretch(picture, width, line[3])
    GUI:WndSetCanRevMsg(picture, false)
end
for i, button in ipairs({ { "Role", 1861100100 }, { "Pakage", 1861100110 } }) do
    Make.Touchable(GUI:ButtonCreate(window, button[1], button[2], width - 688 + i * 78, height - 84), 78, 84)
end
Make.Words(window, "PkgLeftCount", "满", width - 486, height - 92, 28, 24, 18, GUI:MakeARGB(255, 255, 120, 90))

-- Whom his blows may hit.
local mode = Make.Touchable(GUI:ButtonCreate(window, "AttackMode", 1900340228, 12, 108), 104, 60)
GUI:WndSetTextColorM(mode, Make.Warm)
GUI:WndSetFontSize(mode, 18)

-- Up and down again, for whoever has a mount.
local ride = Make.Touchable(GUI:ButtonCreate(window, "RideHorse", 1900340228, 122, 108), 104, 60)
GUI:WndSetTextColorM(ride, Make.Warm)
GUI:WndSetFontSize(ride, 18)
GUI:WndSetTextM(ride, "坐骑")

-- One tap to talk to whoever stands near.
local talk = GUI:ImageCreate(window, "QuickNpcTalk", 1861100042, width / 2 - 130, height - 172)
GUI:WndSetSizeM(talk, 260, 48)
local bubble = GUI:ImageCreate(talk, "Bubble", 1861100610, 14, -2)
GUI:ImageSetFitSize(bubble, true)
GUI:WndSetSizeM(bubble, 48, 48)
GUI:WndSetCanRevMsg(bubble, false)
Make.Words(talk, "QuickNpcTalkName", "", 62, 6, 186, 32, 20, Make.Gold)
