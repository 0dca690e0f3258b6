-- Whether a role is really to go.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "删除角色", 560, 440)
local clip = GUI:WndCreateWnd(window, "ClipWnd", 0, 30, 40)
GUI:WndSetSizeM(clip, 500, 310)
Make.Text(clip, "Text", 0, 0, 500, 310)
Make.Foot(window, { { "Cancel", "不删" }, { "Confirm", "删除" } })
