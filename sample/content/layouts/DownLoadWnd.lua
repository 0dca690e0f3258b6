-- Whether the game downloads while it is played, and how far the servers are. Below the map.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, LuaRet[1] - 216, 196)
GUI:WndSetSizeM(window, 100, 34)
GUI:ImageCreate(window, "DownloadBtn", 1853730028, 0, 0)
local delay = Make.Caption(window, "NetSituation", "", 30, 2, 66, Make.Ink)
GUI:WndSetFontSize(delay, 14)
