-- What a mount can do.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "看坐骑", 360, 400)
Forge.Cell(window, 0, "坐骑", 80, 48)
Forge.Cell(window, 1, "鹭哨", 216, 48)
for i, name in ipairs({ "Desc", "Desc1", "Desc2", "Desc3" }) do
    Make.Text(window, name, 40, 130 + i * 30, 290, 28)
end
Forge.Row(window, "Price", "要多少金币", 290)
Make.Foot(window, { { "Identify", "细看" } })
Forge.Result(window, "TX1", 1899000000, 80, 48)
Forge.Result(window, "TX0", 1899000100, 80, 48)
