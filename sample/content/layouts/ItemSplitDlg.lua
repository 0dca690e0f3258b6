-- How many come off a stack.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "拆分", 360, 196)
Make.Caption(window, "Question", "拿出多少个？", 30, 44, 300)
Make.Edit(window, "ItemNum", 90, 92, 180, 5)
Make.Button(window, "OK", "确定", 50, 142)
Make.Button(window, "Cancle", "取消", 190, 142)
