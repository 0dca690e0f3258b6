-- A piece of equipment and stones; once, or up to a level.
local window = LuaGlobal.AttachPartent
Forge.Panel(window, "精炼", 360, 436)
Forge.Cell(window, 0, "装备", 80, 48)
Forge.Cell(window, 1, "精炼石", 216, 48)
Forge.Row(window, "PearNum", "要几颗石头", 156)
Forge.Row(window, "Money", "要多少金币", 188)
Forge.Kinds(window, "EnhaceTypeEdit", 244)
Forge.Goal(window, 300)
Make.Foot(window, { { "Enhance", "精炼" }, { "AutoEnhance", "连着炼" } })
Forge.Results(window, 80, 48)
