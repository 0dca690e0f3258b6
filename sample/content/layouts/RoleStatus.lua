-- How fast he recovers and moves, and the elements.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 96)
Worn.Values(window, { { "Edit0", "职业" }, { "Edit1", "声望" }, { "Edit2", "经验" }, { "Edit4", "生命恢复" },
    { "Edit5", "法力恢复" }, { "Edit6", "解毒" }, { "Edit7", "攻击速度" }, { "Edit8", "移动速度" }, { "Edit9", "金攻" },
    { "Edit10", "木攻" }, { "Edit11", "水攻" }, { "Edit12", "火攻" }, { "Edit13", "土攻" }, { "Edit14", "金防" },
    { "Edit15", "木防" }, { "Edit16", "水防" }, { "Edit17", "火防" }, { "Edit18", "土防" } })
GUI:WndSetTextM(GUI:WndFindChildM(window, "Edit0"), "弓箭手") -- the game writes the names of the other three
