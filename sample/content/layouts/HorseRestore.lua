-- Rest for a tired mount.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "歇坐骑", 360, 310)
Forge.Cell(window, 0, "坐骑", 80, 60)
Forge.Cell(window, 1, "安神草", 216, 60)
Make.Text(window, "Desc", 50, 172, 270, 30)
Forge.Row(window, "Price", "要多少铜钱", 204)
Make.Button(window, "Restore", "歇一歇", 120, 250)
