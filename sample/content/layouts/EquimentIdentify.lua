-- What is hidden in a piece of equipment.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "鉴定", 360, 390)
Forge.Cell(window, 0, "装备", 80, 60)
Forge.Cell(window, 1, "鉴定砂", 216, 60)
Make.Frame(window, "Found", 1900300030, 40, 164, 280, 110)
for i = 0, 2 do
    Make.Caption(window, "AttrName" .. i, "", 60, 170 + i * 32, 120)
    Make.Caption(window, "AttrVal" .. i, "", 200, 170 + i * 32, 80, Make.Gold)
    Forge.Result(window, "Attr" .. i + 1 .. "OK", 1899000000, 230, 156 + i * 32)
end
Forge.Row(window, "CostMoneyEdit", "要多少铜钱", 282)
Make.Button(window, "OK", "鉴定", 120, 330)
Forge.Result(window, "IdentifyOK", 1899000000, 80, 60)
