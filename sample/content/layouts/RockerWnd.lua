Make.Stick(LuaGlobal.AttachPartent, 150)
