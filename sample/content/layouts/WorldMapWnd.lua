-- All maps, each where it lies on the island.
local window = LuaGlobal.AttachPartent
local width, height = 900, 560
Make.Panel(window, "浮灯洲", width, height)
GUI:WndSetIsESCClose(window, true)
GUI:ButtonCreate(window, "CloseBtn", 1906300005, width - 42, 14)
