-- The family's notice, and what has happened in it.
local window = LuaGlobal.AttachPartent
Family.Page(window)
Make.Caption(window, "NoticeTitle", "公告", 16, 14, 400, Make.Gold)
Make.Frame(window, "NoticeFrame", 1900300030, 16, 44, 400, 452)
GUI:WndSetTextColorM(GUI:EditCreate(window, "NoticeRE", 30, 58, 372, 424), Make.Ink)
Family.Text(window, "InfoRE", "InfoScroll", "大事记", 432, 44, 414, 452)
Make.Button(window, "NoticeEditBtn", "修改公告", 16, 516)
Make.Button(window, "FamilyDismissBtn", "解散家族", 152, 516)
Make.Label(window, "Founded", "建立于", 580, 516, 70)
Make.Label(window, "CreateTimeEdit", "", 654, 516, 190, Make.Gold)
