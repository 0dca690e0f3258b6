-- Whether a role is really to go.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "删除角色", 560, 420)
local clip = GUI:WndCreateWnd(window, "ClipWnd", 0, 30, 40)
GUI:WndSetSizeM(clip, 500, 300)
Make.Text(clip, "Text", 0, 0, 500, 300)
Make.Button(window, "Cancel", "不删", 110, 364)
Make.Button(window, "Confirm", "删除", 330, 364)
