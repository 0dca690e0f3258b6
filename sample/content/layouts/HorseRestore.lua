-- Rest for a tired mount.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "歇坐骑", 360, 310)
Forge.Cell(window, 0, "坐骑", 80, 48)
Forge.Cell(window, 1, "安神草", 216, 48)
Make.Text(window, "Desc", 40, 160, 290, 30)
Forge.Row(window, "Price", "要多少金币", 198)
Make.Foot(window, { { "Restore", "歇一歇" } })
