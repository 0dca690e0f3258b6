-- Holds the tips of a tapped thing; a tap beside them closes it.
local panel = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetSizeM(panel, LuaRet[1], LuaRet[2])
GUI:WndRegistScript(panel, 1003, "Tips.Close")
GUI:WndRegistScript(panel, 1022, "PlaceNotice") -- it closes
