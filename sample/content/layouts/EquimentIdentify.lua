-- What is hidden in a piece of equipment.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "鉴定", 360, 400)
Forge.Cell(window, 0, "装备", 80, 48)
Forge.Cell(window, 1, "鉴定砂", 216, 48)
Make.Frame(window, "Found", 1900300030, 30, 154, 300, 120)
for i = 0, 2 do
    Make.Label(window, "AttrName" .. i, "", 50, 164 + i * 34, 130)
    Make.Label(window, "AttrVal" .. i, "", 200, 164 + i * 34, 90, Make.Gold)
    Forge.Result(window, "Attr" .. i + 1 .. "OK", 1899000000, 230, 146 + i * 34)
end
Forge.Row(window, "CostMoneyEdit", "要多少金币", 290)
Make.Foot(window, { { "OK", "鉴定" } })
Forge.Result(window, "IdentifyOK", 1899000000, 80, 48)
