-- Whether a role is really to go.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "删除角色", 600, 440)
local clip = GUI:WndCreateScrollWnd(window, "ClipWnd", 30, 34, 550, 336)
Make.Text(clip, "Text", 0, 0, 520, 700)
Make.Foot(window, { { "Cancel", "不删" }, { "Confirm", "删除" } })
