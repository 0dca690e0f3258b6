-- The place in the queue of a full server.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local panel = GUI:WndCreateWnd(window, "QueueWnd", 0, 0, 0)
Make.Panel(panel, "服务器已满", 420, 240)
Make.Caption(panel, "ServerName", "", 60, 40, 300, Make.Gold)
Make.Caption(panel, "Before", "您前面还有", 60, 100, 140)
Make.Caption(panel, "RankEdit", "", 190, 100, 60, Make.Gold)
Make.Caption(panel, "Behind", "人", 240, 100, 60)
Make.Foot(panel, { { "CanCelQueue", "不等了" } })
