-- Worn things are mended by the smith.
local window = GUI:WndCreateWnd(LuaGlobal.AttachPartent, "Repair", 0, 0, 0)
Make.Panel(window, "装备修理", 420, 170)
GUI:WndSetIsESCClose(window, true)
GUI:WndRegistScriptEx(GUI:ButtonCreate(window, "Close", 1906300005, 378, 14), 1003, "Make.CloseParent", "")
Make.Caption(window, "Where", "铁匠顾三在镇子西边，他什么都能修。", 20, 60, 380)
