-- The log-in with account and password.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local x, y = width / 2 - 210, height / 2 - 150

local back = GUI:WndCreateWnd(window, "LoginBack", 0, x, y)
GUI:WndSetSizeM(back, 420, 330)
Make.Frame(back, "Frame", 1900300000, 0, 0, 420, 330)
Make.Caption(back, "Name", "账号", 28, 44, 60)
Make.Caption(back, "Word", "密码", 28, 104, 60)
Make.Button(back, "PhoneRegister", "手机注册", 20, 268)
Make.Button(back, "QuickRegister", "一键注册", 150, 268)
Make.Button(back, "BindPhone", "绑定手机", 280, 268)
GUI:WndSetVisible(GUI:WndFindChildM(back, "BindPhone"), false)

Make.Edit(window, "LoginName", x + 110, y + 44, 260, 32)
Make.Edit(window, "LoginPassWord", x + 110, y + 104, 220, 32, true)
Make.Key(window, "Keyboard", x + 346, y + 100, 40)
GUI:WndSetTextM(GUI:WndFindChildM(window, "Keyboard"), "键")
GUI:CheckBoxCreate(window, "SaveLoginName", 1900112013, "记住账号", x + 100, y + 156)
local forgot = Make.Key(window, "ChangePassWord", x + 260, y + 154, 110)
GUI:WndSetTextM(forgot, "忘记密码？")
Make.Button(window, "Back", "返回", x + 20, y + 208)
Make.Button(window, "Register", "注册", x + 150, y + 208)
Make.Button(window, "Confirm", "登录", x + 280, y + 208)
