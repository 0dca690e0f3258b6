-- What a mount can do.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "看坐骑", 360, 400)
Forge.Cell(window, 0, "坐骑", 80, 60)
Forge.Cell(window, 1, "鹭哨", 216, 60)
for i, name in ipairs({ "Desc", "Desc1", "Desc2", "Desc3" }) do
    Make.Text(window, name, 60, 148 + i * 26, 260, 26)
end
Forge.Row(window, "Price", "要多少铜钱", 288)
Make.Button(window, "Identify", "细看", 120, 338)
Forge.Result(window, "TX1", 1899000000, 80, 60)
Forge.Result(window, "TX0", 1899000100, 80, 60)
