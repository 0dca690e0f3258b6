-- A new account with a phone number, which proves itself with a code.
local panel = Make.Form(LuaGlobal.AttachPartent, "PhoneReg", "手机注册", 440, 330)
Make.Entry(panel, "Phone", "手机号", "11 位数字", 50, 240, 11)
Make.Entry(panel, "VerifyCode", "验证码", "5 位数字", 110, 110, 5)
Make.CodeButton(panel, 290, 110)
Make.Entry(panel, "Password", "密码", "6 到 16 个字母或数字", 170, 240, 16, true)
Make.Button(panel, "BackBtn", "返回", 20, 262)
Make.Button(panel, "Register", "账号注册", 160, 262)
Make.Button(panel, "Login", "注册", 300, 262)
