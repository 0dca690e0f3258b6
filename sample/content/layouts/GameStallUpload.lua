-- All that could be sold, with its description beside it.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "拿什么出来卖？", 800, 520)
Make.Close(window, "Close", 758)
local list = GUI:WndCreateWnd(window, "PackageItemList", 0, 24, 60)
GUI:WndSetSizeM(list, 400, 400)
local panel = GUI:WndCreateWnd(window, "GUITipPanel", 0, 440, 60)
GUI:WndSetSizeM(panel, 336, 380)
Make.Button(window, "EquipUpload", "摆上去", 340, 470)
