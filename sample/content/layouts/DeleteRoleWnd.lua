-- Whether a role is really to go.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "删除角色", 560, 440)
local clip = GUI:WndCreateScrollWnd(window, "ClipWnd", 30, 34, 510, 336)
Make.Text(clip, "Text", 0, 0, 480, 700)
Make.Foot(window, { { "Cancel", "不删" }, { "Confirm", "删除" } })
