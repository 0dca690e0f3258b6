-- What everybody in the family should know.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "修改公告", 480, 400)
Make.Close(window, "CloseBtn", 438)
Make.Frame(window, "NoticeFrame", 1900300030, 20, 50, 440, 270)
GUI:WndSetTextColorM(GUI:EditCreate(window, "NoticeRE", 34, 64, 412, 242), Make.Ink)
Make.Foot(window, { { "ConfirmBtn", "确定" }, { "CancelBtn", "取消" } })
