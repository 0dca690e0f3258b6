Lock.Form("修改密码", 3)
