Lock.Form("设置密码", 2)
