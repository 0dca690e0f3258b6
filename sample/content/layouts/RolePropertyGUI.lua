-- Numbers of the player's role in two columns.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 96)
Worn.Values(window, { { "HPEdit", "生命" }, { "MPEdit", "法力" }, { "PhyAttacEdit", "物理攻击" }, { "MagicAttacEdit", "法术攻击" },
    { "DaoAttacEdit", "道术攻击" }, { "PhyDefEdit", "物理防御" }, { "MagicDefineEdit", "法术防御" }, { "HitEdit", "准确" },
    { "MissEdit", "闪避" }, { "ExtremAtcEdit", "暴击" }, { "RoleLucky", "幸运" }, { "WeightEdit", "负重" },
    { "RoleWareWeightEdit", "穿戴负重" }, { "HandPowerEdit", "腕力" }, { "ExpEdit", "经验" } })
