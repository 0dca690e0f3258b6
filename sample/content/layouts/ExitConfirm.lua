-- A short notice after the first press of the back key; the second one leaves.
local notice = GUI:WndCreateWnd(0, "ExitConfirm", 0, 0, 0)
UI:Lua_GetScreenSize()
GUI:WndSetPosM(notice, (LuaRet[1] - 360) / 2, (LuaRet[2] - 90) / 2)
GUI:WndSetSizeM(notice, 360, 90)
Make.Frame(notice, "Frame", 1900300050, 0, 0, 360, 90)
Make.Caption(notice, "Text", "再按一次返回键离开游戏", 20, 30, 320)
GUI:WndSetCanRevMsg(notice, false)
UI:Lua_AddDelayTask("GUI:WndClose(GUI:WndFindWindow(0, 'ExitConfirm'))", 2000, 1)
