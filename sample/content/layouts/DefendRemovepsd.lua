Lock.Form("取消密码", 1)
