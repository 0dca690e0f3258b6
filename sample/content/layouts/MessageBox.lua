-- A text with one or two answers.
local window = LuaGlobal.AttachPartent
local panel = Make.Frame(window, "GUI_2", 1900300000, 0, 0, 420, 250)
GUI:WndSetSizeM(window, 420, 250)
Make.Text(window, "MessageText", 40, 40, 340, 140)
Make.Button(window, "MessageBox_OK", "确定", 60, 190)
Make.Button(window, "MessageBox_Cancle", "取消", 240, 190)
