-- How many come off a stack.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "拆分", 360, 220)
Make.Caption(window, "Question", "拿出多少个？", 30, 40, 300)
Make.Edit(window, "ItemNum", 90, 90, 180, 5)
Make.Foot(window, { { "OK", "确定" }, { "Cancle", "取消" } })
Make.OnEnter(window, "OK")
