-- The family's titles: one is given to a member, or they are changed.
LuaGlobal.FamilyTitleWnd_Edit_ImgId = 0
LuaGlobal.FamilyTitleWnd_Set_ImgId = 0
local window = LuaGlobal.AttachPartent
Make.Panel(window, "封号", 320, 440)
Make.Close(window, "CloseBtn", 278)
Family.List(window, "TitlesLB", "", 24, 56, 272, 276)
Make.Button(window, "SetBtn", "授予", 100, 346)
Make.Button(window, "CreateBtn", "新封号", 24, 342)
Make.Button(window, "EditBtn", "改名", 174, 342)
Make.Button(window, "DelBtn", "删除", 24, 388)
Make.Button(window, "CancelBtn", "关闭", 174, 388)
