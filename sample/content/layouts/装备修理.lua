-- Worn things are mended by the smith.
local window = GUI:WndCreateWnd(LuaGlobal.AttachPartent, "Repair", 0, 0, 0)
Make.Panel(window, "装备修理", 420, 170)
GUI:WndSetIsESCClose(window, true)
GUI:WndRegistScriptEx(Make.Close(window, "Close", 378), 1003, "Make.CloseParent", "")
Make.Caption(window, "Where", "铁匠顾三在镇子西边，他什么都能修。", 20, 60, 380)
