-- What the role does by itself.
local window = LuaGlobal.AttachPartent
-- The others are for skills that nobody here learns.
Make.Check(window, "Check1", "自动烈焰斩", 200, 70)
Make.Check(window, "Check8", "智能月弧弯刀", 540, 70)
Make.Check(window, "Check9", "红绿萤粉轮流撒", 200, 70 + Make.Row)
Make.Check(window, "Check6", "自动练习轮盘上的第一个技能", 200, 200)
Make.Check(window, "Check7", "练习间隔（毫秒）", 200, 260)
Make.Field(window, "Edit0", 460, 260, 100, 6)
