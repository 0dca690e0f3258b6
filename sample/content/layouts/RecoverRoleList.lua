-- Deleted roles that can come back.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "恢复角色", 380, 420)
Make.Caption(window, "NoticeEdit", "删除后 7 天内可以恢复", 30, 34, 320, Make.Gold)
local list = GUI:WndCreateWnd(window, "RoleList", 0, 110, 80)
GUI:WndSetSizeM(list, 160, 250)
Make.Foot(window, { { "Cancel", "关闭" }, { "Recover", "恢复" } })
