-- A text with one or two answers. The game lets it grow with its text.
local window = LuaGlobal.AttachPartent
GUI:WndSetSizeM(window, 460, 240)
Make.Frame(window, "BackGround", 1900300050, 0, 0, 460, 240)
GUI:WndAddFlags(Make.Text(window, "MessageText", 34, 50, 392, 114), Make.Centred)
Make.Button(window, "MessageBox_OK", "确定", 86, 183)
Make.Button(window, "MessageBox_Cancle", "取消", 254, 183)
