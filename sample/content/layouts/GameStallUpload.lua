-- All that could be sold, with its description beside it.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "拿什么出来卖？", 820, 540)
Make.Close(window, "Close", 778)
local list = GUI:WndCreateScrollWnd(window, "PackageItemList", 24, 50, 410, 420)
local panel = GUI:WndCreateWnd(window, "GUITipPanel", 0, 446, 50)
GUI:WndSetSizeM(panel, 350, 420)
Make.Foot(window, { { "EquipUpload", "摆上去" } })
