-- Deleted roles that can come back.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "恢复角色", 360, 380)
Make.Caption(window, "NoticeEdit", "删除后 7 天内可以恢复", 30, 30, 300, Make.Gold)
local list = GUI:WndCreateWnd(window, "RoleList", 0, 100, 70)
GUI:WndSetSizeM(list, 160, 230)
Make.Button(window, "Cancel", "关闭", 40, 324)
Make.Button(window, "Recover", "恢复", 200, 324)
