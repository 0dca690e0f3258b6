-- A text with one or two answers.
local window = LuaGlobal.AttachPartent
local panel = Make.Frame(window, "GUI_2", 1900300000, 0, 0, 420, 200)
GUI:WndSetSizeM(window, 420, 200)
Make.Text(window, "MessageText", 40, 40, 340, 90)
Make.Button(window, "MessageBox_OK", "确定", 60, 140)
Make.Button(window, "MessageBox_Cancle", "取消", 240, 140)
