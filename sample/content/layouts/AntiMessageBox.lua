-- What an account may do without a checked name.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, (LuaRet[1] - 460) / 2, (LuaRet[2] - 240) / 2)
GUI:WndSetSizeM(window, 460, 240)
Make.Frame(window, "Frame", 1900300050, 0, 0, 460, 240)
GUI:WndAddFlags(Make.Text(window, "MessageText", 40, 50, 380, 114), Make.Centred)
Make.Foot(window, { { "MessageBox_OK", "知道了" } })
