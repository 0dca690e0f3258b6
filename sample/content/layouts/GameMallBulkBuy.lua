-- How many of one thing.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "买多少？", 420, 290)
Make.Close(window, "Close", 378)
GUI:ItemCtrlCreate(window, "Item", 1904600000, 30, 44, 64, 64)
Make.Label(window, "ItemName", "", 108, 36, 240, Make.Gold)
Make.Text(window, "ItemPrice", 108, 66, 280, 26)
Make.Text(window, "ItemCount", 108, 92, 280, 26)
Make.Edit(window, "BulkCount", 46, 152, 110, 4)
Make.Label(window, "BulkPrice", "", 190, 152, 210)
Make.Foot(window, { { "Purchase", "买下" }, { "Close0", "算了" } })
Make.OnEnter(window, "Purchase")
