Lock.Form("解锁", 1)
