-- What is picked up by itself.
local window = LuaGlobal.AttachPartent
Make.Check(window, "Check1", "显示所有物品的名字", 200, 80)
Make.Check(window, "CheckAuto", "自动拾取", 200, 124)
local kinds = { { "CheckGold", "铜钱" }, { "CheckConsume", "药品" }, { "CheckMaterial", "材料" }, { "CheckOther", "其他" },
    { "CheckWarrior", "战士装备" }, { "CheckMage", "法师装备" }, { "CheckTao", "道士装备" } }
for i, kind in ipairs(kinds) do
    Make.Check(window, kind[1], kind[2], 230 + (i - 1) % 4 * 150, 180 + math.floor((i - 1) / 4) * 44)
end
Make.Caption(window, "LevelTitle", "装备等级不低于", 196, 282, 180)
Make.Field(window, "EditLevel", 400, 284, 70, 3)
