-- Players whom one doesn't want to hear.
local window = LuaGlobal.AttachPartent
local width, height = 320, 380
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.Title(window, "屏蔽列表", width)
Make.Close(window, "CloseBtn", width - 42)
Make.Frame(window, "ListFrame", 1900300030, 24, 64, width - 48, 228)
Make.Empty(Make.List(window, "BlockList", 34, 74, width - 68, 208), "没有屏蔽谁。")
Make.Foot(window, { { "AddBtn", "添加" }, { "DeleteBtn", "删除" } })
