-- How many of one thing.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "买多少？", 400, 270)
Make.Close(window, "Close", 358)
GUI:ItemCtrlCreate(window, "Item", 1904600000, 30, 50, 64, 64)
Make.Caption(window, "ItemName", "", 104, 48, 200, Make.Gold)
Make.Text(window, "ItemPrice", 110, 80, 260, 26)
Make.Text(window, "ItemCount", 110, 106, 260, 26)
Make.Edit(window, "BulkCount", 50, 150, 110, 4)
Make.Caption(window, "BulkPrice", "", 190, 148, 180)
Make.Button(window, "Purchase", "买下", 60, 214)
Make.Button(window, "Close0", "算了", 220, 214)
