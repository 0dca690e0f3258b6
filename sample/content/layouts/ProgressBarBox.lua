-- A wait that nothing else can happen beside.
local window = LuaGlobal.AttachPartent
Make.Frame(window, "Frame", 1900300000, 0, 0, 420, 180)
GUI:EditCreate(window, "ProgressEdit", 40, 36, 340, 30)
Make.Text(window, "BoxEdit", 40, 80, 340, 70)
