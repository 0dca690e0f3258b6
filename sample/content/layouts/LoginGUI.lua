-- The log-in with account and password.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local x, y = width / 2 - 210, height / 2 - 130

local back = GUI:WndCreateWnd(window, "LoginBack", 0, x, y)
GUI:WndSetSizeM(back, 420, 270)
Make.Frame(back, "Frame", 1900300000, 0, 0, 420, 270)
Make.Caption(back, "Name", "账号", 28, 44, 60)
Make.Caption(back, "Word", "密码", 28, 104, 60)

Make.Edit(window, "LoginName", x + 110, y + 44, 260, 32)
Make.Edit(window, "LoginPassWord", x + 110, y + 104, 260, 32, true)
GUI:CheckBoxCreate(window, "SaveLoginName", 1900112013, "记住账号", x + 100, y + 156)
Make.Button(window, "Back", "返回", x + 60, y + 208)
Make.Button(window, "Confirm", "登录", x + 240, y + 208)
