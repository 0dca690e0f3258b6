-- What is picked up by itself.
local window = LuaGlobal.AttachPartent
Make.Check(window, "Check1", "显示所有物品的名字", 200, 70)
Make.Check(window, "CheckAuto", "自动拾取", 200, 126)
local kinds = { { "CheckGold", "金币" }, { "CheckConsume", "药品" }, { "CheckMaterial", "材料" }, { "CheckOther", "其他" },
    { "CheckWarrior", "战士装备" }, { "CheckMage", "法师装备" }, { "CheckTao", "道士装备" } }
for i, kind in ipairs(kinds) do
    Make.Check(window, kind[1], kind[2], 240 + (i - 1) % 4 * 160, 182 + math.floor((i - 1) / 4) * Make.Row)
end
Make.Label(window, "LevelTitle", "装备等级不低于", 246, 298, 160)
Make.Field(window, "EditLevel", 420, 298, 80, 3)
