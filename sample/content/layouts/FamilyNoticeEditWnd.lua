-- What everybody in the family should know.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "修改公告", 460, 380)
Make.Close(window, "CloseBtn", 418)
Make.Frame(window, "NoticeFrame", 1900300030, 20, 50, 420, 260)
GUI:WndSetTextColorM(GUI:EditCreate(window, "NoticeRE", 34, 64, 392, 232), Make.Ink)
Make.Button(window, "ConfirmBtn", "确定", 90, 324)
Make.Button(window, "CancelBtn", "取消", 250, 324)
