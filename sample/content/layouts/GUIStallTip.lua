-- The description of a thing inside another window.
local tip = LuaGlobal.AttachPartent
Make.Frame(tip, "BackImage", 1900300000, 0, 0, Tips.Width, 200)
GUI:WndCreateWnd(tip, "ClipWnd", 0, 12, 12)
GUI:WndAddTimer(tip, 1, 1, "Tips.FitLater")
