-- A piece of equipment and stones; once, or up to a level.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "精炼", 360, 420)
Forge.Cell(window, 0, "装备", 80, 60)
Forge.Cell(window, 1, "精炼石", 216, 60)
Forge.Row(window, "PearNum", "要几颗石头", 170)
Forge.Row(window, "Money", "要多少铜钱", 202)
Forge.Kinds(window, "EnhaceTypeEdit", 246)
Forge.Goal(window, 292)
Make.Button(window, "Enhance", "精炼", 50, 352)
Make.Button(window, "AutoEnhance", "连着炼", 190, 352)
Forge.Results(window, 80, 60)
