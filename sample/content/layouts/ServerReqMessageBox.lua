-- The server asks.
local window = LuaGlobal.AttachPartent
Make.Frame(window, "GUI_2", 1900300050, 0, 0, 460, 240)
GUI:WndSetSizeM(window, 460, 240)
GUI:WndAddFlags(Make.Text(window, "MessageText", 34, 50, 392, 114), Make.Centred)
Make.Button(window, "Button0", "", 86, 183)
Make.Button(window, "Button1", "", 254, 183)
