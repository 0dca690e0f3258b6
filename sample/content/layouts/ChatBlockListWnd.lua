-- Players whom one doesn't want to hear.
local window = LuaGlobal.AttachPartent
local width, height = 300, 330
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.Caption(window, "Title", "屏蔽列表", 0, 20, width, Make.Gold)
Make.Close(window, "CloseBtn", width - 42)
Make.Frame(window, "ListFrame", 1900300030, 24, 58, width - 48, 200)
local list = GUI:ListBoxCreate(window, "BlockList", 34, 68, width - 68, 180)
GUI:ListBoxSetOffsetY(list, 8)
GUI:ListBoxSetDefaultColor(list, 2, Make.Ink)
Make.Button(window, "AddBtn", "添加", 30, 272)
Make.Button(window, "DeleteBtn", "删除", width - 142, 272)
