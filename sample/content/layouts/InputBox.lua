-- A question that is answered with a line of text.
local window = LuaGlobal.AttachPartent
Make.Frame(window, "GUI_2", 1900300050, 0, 0, 580, 230)
GUI:WndSetSizeM(window, 580, 230)
Make.Label(window, "TitleEdit", "", 40, 28, 500, Make.Gold)
Make.Edit(window, "TextEdit", 52, 84, 476, 128)
Make.Foot(window, { { "ConfirmBtn", "确定" }, { "CancelBtn", "取消" } })
