-- What was sold at the stall, and what was bought there.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "账本", 520, 360)
Make.Close(window, "Close", 478)
Make.Frame(window, "LogFrame", 1900300030, 20, 50, 480, 290)
Make.Text(window, "LogText", 32, 62, 456, 266)
