-- Eight small pictures, of which two are right.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "哪两盏灯亮着？", 572, 430)
GUI:ImageCreate(window, "BitImage", 0, 30, 44)
Make.Caption(window, "TimeOutEdit", "", 30, 316, 512, Make.Gold)
Make.Foot(window, { { "Change", "换一题" }, { "Send", "回答" } })
