-- What someone calls through the loudspeaker: its first line is 4 below the top, 420 wide, in lines, as long as the
-- scripts say.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, math.max((LuaRet[1] - 420) / 2, 604), 300) -- beside the open chat, below announcements
GUI:WndSetSizeM(window, 440, 100)
GUI:WndSetCanRevMsg(window, false)
for slot, value in ipairs({ 4, 420, 1, 0 }) do
    GUI:WndSetUserData(window, value, slot - 1)
end
