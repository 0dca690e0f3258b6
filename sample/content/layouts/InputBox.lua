-- A question that is answered with a line of text.
local window = LuaGlobal.AttachPartent
Make.Frame(window, "GUI_2", 1900300000, 0, 0, 440, 220)
GUI:WndSetSizeM(window, 440, 220)
GUI:EditCreate(window, "TitleEdit", 40, 36, 360, 30)
Make.Edit(window, "TextEdit", 60, 92, 320, 128)
Make.Button(window, "ConfirmBtn", "确定", 70, 158)
Make.Button(window, "CancelBtn", "取消", 250, 158)
