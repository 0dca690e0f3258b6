-- Who logs in by itself in a moment, and the way to stop it.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
local panel = GUI:WndCreateWnd(window, "AutoLoginWnd", 0, LuaRet[1] / 2 - 190, LuaRet[2] / 2 - 90)
GUI:WndSetSizeM(panel, 380, 180)
Make.Frame(panel, "Frame", 1900300000, 0, 0, 380, 180)
Make.Caption(panel, "LoginName", "", 40, 30, 300, Make.Gold)
Make.Caption(panel, "TickHint", "", 40, 70, 300)
Make.Button(panel, "GotoLogin", "切换账号", 130, 120)
