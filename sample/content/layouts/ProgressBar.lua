-- What the player is busy with, and how much of it is done.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, (LuaRet[1] - 360) / 2, LuaRet[2] - 320)
Make.Frame(window, "Frame", 1900300050, 0, 0, 360, 84)
Make.Label(window, "ProgressText", "", 20, 10, 320, Make.Gold)
GUI:ImageCreate(window, "Rail", 1900300020, 60, 52)
GUI:ImageCreate(window, "RateImage", 1900300021, 60, 52)
Make.Label(window, "Edit", "", 270, 43, 70)
