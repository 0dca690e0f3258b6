-- The first window: which server, and how to log in.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
Make.Caption(window, "GameName", "浮灯洲", width / 2 - 200, height * 0.2, 400, Make.Gold, 60)
GUI:WndSetFontSize(GUI:WndFindChildM(window, "GameName"), 48)

Make.Frame(window, "Sign", 1900300030, width / 2 - 150, height * 0.52 - 10, 300, 56)
CL:GetTestServerNameList(window)
Make.Caption(window, "ServerName", LuaRet[1], width / 2 - 140, height * 0.52 + 2, 280, Make.Ink)
Make.Button(window, "AccountLogin", "进入", width / 2 - 60, height * 0.66)
Make.Button(window, "PhoneLogin", "手机登录", width / 2 - 190, height * 0.66 + 62)
Make.Button(window, "WeChatLogin", "微信登录", width / 2 + 70, height * 0.66 + 62)
Make.Button(window, "QuitGame", "离开", width - 150, height - 50)
