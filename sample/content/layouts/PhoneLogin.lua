-- The log-in with a phone number and a code.
local panel = Make.Form(LuaGlobal.AttachPartent, "PhoneLogin", "手机登录", 440, 270)
local form = GUI:WndCreateWnd(panel, "LoginWnd", 0, 0, 0)
GUI:WndSetSizeM(form, 440, 270)
Make.Entry(form, "Phone", "手机号", "11 位数字", 50, 240, 11)
GUI:EditSetBNumber(Make.Entry(form, "VerifyCode", "验证码", "5 位数字", 110, 110, 5), true)
Make.CodeButton(form, 290, 110)
Make.Button(form, "BackBtn", "返回", 60, 202)
Make.Button(form, "Login", "登录", 260, 202)
