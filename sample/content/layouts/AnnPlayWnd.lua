-- A scroll that unrolls over the scene. Its picture's last digit says how many there are.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, LuaRet[1] - 516, 112) -- below the line that runs along the top
GUI:WndSetSizeM(window, 282, 180)
GUI:ImageCreate(window, "GUI_2", 1855020005, 0, 0)
GUI:EditCreate(window, "TitleEdit", 30, 20, 222, 28)
GUI:RichEditCreate(window, "AnnDescRichEdit", 30, 50, 222, 96)
