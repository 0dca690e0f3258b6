-- The family's notice, and what has happened in it.
local window = LuaGlobal.AttachPartent
Family.Page(window)
Make.Caption(window, "NoticeTitle", "公告", 16, 14, 340, Make.Gold)
Make.Frame(window, "NoticeFrame", 1900300030, 16, 44, 340, 370)
GUI:WndSetTextColorM(GUI:EditCreate(window, "NoticeRE", 30, 58, 312, 342), Make.Ink)
Family.Text(window, "InfoRE", "InfoScroll", "大事记", 376, 44, 350, 370)
Make.Button(window, "NoticeEditBtn", "修改公告", 16, 430)
Make.Button(window, "FamilyDismissBtn", "解散家族", 150, 430)
Make.Caption(window, "Founded", "建立于", 470, 434, 90)
GUI:WndSetTextColorM(GUI:EditCreate(window, "CreateTimeEdit", 570, 436, 150, 26), Make.Gold)
