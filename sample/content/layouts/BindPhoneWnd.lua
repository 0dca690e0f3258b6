-- A phone for the account.
local panel = Make.Form(LuaGlobal.AttachPartent, "BindPhoneWnd", "绑定手机", 440, 390)
Make.Entry(panel, "Account", "账号", "要绑定的账号", 50)
Make.Entry(panel, "Password", "密码", "这个账号的密码", 110, 240, 16, true)
Make.Entry(panel, "Phone", "手机号", "11 位数字", 170, 240, 11)
Make.Entry(panel, "VerifyCode", "验证码", "5 位数字", 230, 110, 5)
Make.CodeButton(panel, 290, 230)
Make.Button(panel, "BackBtn", "返回", 60, 322)
Make.Button(panel, "Login", "绑定并登录", 260, 322)
