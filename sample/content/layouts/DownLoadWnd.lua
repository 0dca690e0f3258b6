-- Whether the game downloads while it is played: in the map's corner, and folded with it.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, LuaRet[1] - 222, 146)
GUI:WndSetSizeM(window, 56, 48)
GUI:ImageCreate(window, "DownloadBtn", 1853730028, 0, 0)
