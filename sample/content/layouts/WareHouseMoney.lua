-- How many coins go into the warehouse, or out of it.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "", 440, 270)
GUI:WndSetIsESCClose(window, true)
Make.Label(window, "Info2", "", 34, 44, 180)
Make.Label(window, "Edit1", "0", 214, 44, 200, Make.Gold)
Make.Label(window, "Info1", "", 34, 80, 380)
Make.Edit(window, "Edit2", 46, 136, 220, 8)
Make.Button(window, "Max", "全部", 294, 136)
Make.Foot(window, { { "Ok", "确定" }, { "Cancel", "取消" } })
Make.OnEnter(window, "Ok")
