-- The lower edge: experience all along it, and the buttons of the game in its right corner.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
local width, height = LuaRet[1], LuaRet[2]
for _, line in ipairs({ { "ExpBack", 1861100040, 8 }, { "PlayerEXPNew", 1861100041, 5 } }) do
    local picture = GUI:ImageCreate(window, line[1], line[2], 0, height - line[3])
    Make.Stretch(picture, width, line[3])
    GUI:WndSetCanRevMsg(picture, false)
end
local buttons = { { "Role", 100 }, { "Pakage", 110 }, { "Skill", 120 }, { "Task", 130 }, { "Setting", 160 }, { "QuiteToLogin", 170 } }
for i, button in ipairs(buttons) do
    GUI:ButtonCreate(window, button[1], 1861100000 + button[2], width - 4 - (#buttons - i + 1) * 63, height - 72)
end
GUI:WndSetFontSize(Make.Caption(window, "PkgLeftCount", "满", width - 274, height - 78, 24, GUI:MakeARGB(255, 255, 120, 90), 20), 15)
local mode = Make.Button(window, "AttackMode", "", 84, 106) -- beside what warns of worn things
GUI:ButtonSetScale(mode, 8500, 8500)

-- One tap to talk to whoever stands near.
local talk = GUI:ImageCreate(window, "QuickNpcTalk", 1861100042, width / 2 - 130, height - 300)
Make.Caption(talk, "QuickNpcTalkName", "", 0, 6, 260, Make.Gold)
