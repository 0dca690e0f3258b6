-- An account that the launcher has handed over logs in.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local panel = GUI:WndCreateWnd(window, "AutoLoginWnd", 0, width / 2 - 190, height / 2 - 70)
GUI:WndSetSizeM(panel, 380, 140)
Make.Frame(panel, "Frame", 1900300000, 0, 0, 380, 140)
Make.Caption(panel, "Text1", "正在登录", 40, 30, 300)
Make.Caption(panel, "LoginName", "", 40, 70, 300, Make.Gold)
