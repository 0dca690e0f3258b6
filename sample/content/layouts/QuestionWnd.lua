-- Eight small pictures, of which two are right.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "哪两盏灯亮着？", 572, 410)
GUI:ImageCreate(window, "BitImage", 0, 30, 44)
Make.Caption(window, "TimeOutEdit", "", 30, 312, 512, Make.Gold)
Make.Button(window, "Change", "换一题", 130, 352)
Make.Button(window, "Send", "回答", 330, 352)
