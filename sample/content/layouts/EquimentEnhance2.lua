-- The same with a lucky stone, and how likely it is.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "带运精炼", 420, 560)
for i = 0, 2 do
    Forge.Cell(window, i, "", 60 + i * 116, 44)
end
Make.Label(window, "StonesName", "所需石头：", 34, 150, 130, GUI:MakeARGB(255, 149, 127, 102)) -- as the game has the others
Make.Label(window, "EditItem1Num", "", 162, 150, 28) -- which is centred
for i, row in ipairs({ { "StcMoney", "EditMoney" }, { "StcSuccessPct", "EditSuccessPct" } }) do
    Make.Label(window, row[1], "", 34, 150 + i * 32, 130)
    Make.Label(window, row[2], "", 168, 150 + i * 32, 200)
end
Forge.Kinds(window, "EnhaceTypeEdit", 266)
Forge.Goal(window, 322)
Make.Text(window, "RichEditDesc", 34, 380, 352, 104)
Make.Foot(window, { { "Enhance", "精炼" }, { "AutoEnhance", "连着炼" } })
Forge.Results(window, 60, 44)
