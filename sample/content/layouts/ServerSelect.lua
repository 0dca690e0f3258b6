-- The first window: the world's name over its evening, one way to go on, and others beneath.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local name = GUI:ImageCreate(window, "GameName", 1969000000, width / 2 - 244, height * 0.08)
Make.Stretch(name, 520, 200)
GUI:WndSetCanRevMsg(name, false)

local y = height * 0.8
Make.Frame(window, "Sign", 1900300060, width / 2 - 84, y - 82, 168, 36)
CL:GetTestServerNameList(window)
Make.Words(window, "ServerName", LuaRet[1], width / 2 - 84, y - 79, 168, 30, 20, Make.Warm)
Make.Go(window, "AccountLogin", "进入", width / 2, y)
Make.Quiet(window, "PhoneLogin", "手机登录", width / 2 - 140, y + 52)
Make.Quiet(window, "WeChatLogin", "微信登录", width / 2 + 12, y + 52)
Make.Quiet(window, "QuitGame", "离开", width - 152, height - 64)
