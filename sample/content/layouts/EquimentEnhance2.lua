-- The same with a lucky stone, and how likely it is.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "带运精炼", 420, 520)
for i = 0, 2 do
    Forge.Cell(window, i, "", 60 + i * 116, 56)
end
Make.Caption(window, "StonesName", "要几颗石头", 30, 160, 120)
Make.Caption(window, "EditItem1Num", "", 160, 160, 180)
for i, row in ipairs({ { "StcMoney", "EditMoney" }, { "StcSuccessPct", "EditSuccessPct" } }) do
    Make.Caption(window, row[1], "", 30, 160 + i * 30, 120)
    Make.Caption(window, row[2], "", 160, 160 + i * 30, 180)
end
Forge.Kinds(window, "EnhaceTypeEdit", 262)
Forge.Goal(window, 306)
Make.Text(window, "RichEditDesc", 34, 352, 352, 60)
Make.Button(window, "Enhance", "精炼", 80, 456)
Make.Button(window, "AutoEnhance", "连着炼", 220, 456)
Forge.Results(window, 60, 56)
