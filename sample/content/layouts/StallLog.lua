-- What was sold at the stall, and what was bought there.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "账本", 560, 400)
Make.Close(window, "Close", 518)
Make.Frame(window, "LogFrame", 1900300030, 20, 50, 520, 330)
Make.Text(window, "LogText", 32, 62, 496, 306)
