-- How many coins go into the warehouse, or out of it.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "", 420, 250)
GUI:WndSetIsESCClose(window, true)
Make.Caption(window, "Info2", "", 30, 50, 200)
Make.Caption(window, "Edit1", "0", 230, 50, 150, Make.Gold)
Make.Caption(window, "Info1", "", 30, 92, 360)
Make.Edit(window, "Edit2", 50, 136, 210, 8)
Make.Button(window, "Max", "全部", 280, 132)
Make.Button(window, "Ok", "确定", 80, 192)
Make.Button(window, "Cancel", "取消", 220, 192)
