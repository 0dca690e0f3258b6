-- The server asks.
local window = LuaGlobal.AttachPartent
Make.Frame(window, "GUI_2", 1900300000, 0, 0, 420, 190)
GUI:WndSetSizeM(window, 420, 190)
Make.Text(window, "MessageText", 40, 40, 340, 80)
Make.Button(window, "Button0", "", 60, 130)
Make.Button(window, "Button1", "", 240, 130)
