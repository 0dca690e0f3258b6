Make.Stick(LuaGlobal.AttachPartent, 300)
