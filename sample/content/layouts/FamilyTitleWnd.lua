-- The family's titles: one is given to a member, or they are changed.
LuaGlobal.FamilyTitleWnd_Edit_ImgId = 0
LuaGlobal.FamilyTitleWnd_Set_ImgId = 0
local window = LuaGlobal.AttachPartent
Make.Panel(window, "封号", 330, 500)
Make.Close(window, "CloseBtn", 288)
Family.List(window, "TitlesLB", "", 24, 50, 282, 304)
Make.Button(window, "SetBtn", "授予", 105, 410)
Make.Button(window, "CreateBtn", "新封号", 34, 380)
Make.Button(window, "EditBtn", "改名", 176, 380)
Make.Button(window, "DelBtn", "删除", 34, 440)
Make.Button(window, "CancelBtn", "关闭", 176, 440)
