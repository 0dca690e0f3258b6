-- From which age the game may be played. It lies in a corner and is touched by nobody.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, 24, LuaRet[2] - 84)
GUI:WndSetSizeM(window, 96, 60)
GUI:WndSetCanRevMsg(window, false)
Make.Frame(window, "Frame", 1900300060, 0, 0, 96, 60)
Make.Caption(window, "Age", "12+", 0, 4, 96, Make.Gold)
Make.Caption(window, "Words", "适龄提示", 0, 28, 96, Make.Ink)
