-- A phone for the account.
local panel = Make.Form(LuaGlobal.AttachPartent, "BindPhoneWnd2", "绑定手机", 440, 330)
Make.Entry(panel, "Account", "账号", "要绑定的账号", 50)
Make.Entry(panel, "Phone", "手机号", "11 位数字", 110, 240, 11)
Make.Entry(panel, "VerifyCode", "验证码", "5 位数字", 170, 110, 5)
Make.CodeButton(panel, 290, 170)
Make.Button(panel, "BackBtn", "返回", 60, 262)
Make.Button(panel, "Bind", "绑定", 260, 262)
Make.OnEnter(panel, "Bind")
