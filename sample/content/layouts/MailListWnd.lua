-- The mailbox: letters of the system, ten to a page.
local window = LuaGlobal.AttachPartent
local width, height = 480, 560
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.Close(window, "CLOSE", width - 42)
Make.Tab(window, "GUI_1", "信箱", 22, 18)
Make.Frame(window, "ListFrame", 1900300030, 20, 52, width - 40, 396)
for _, column in ipairs({ { "来处", 28 }, { "寄信人", 90 }, { "日期", 214 }, { "还剩", 306 } }) do
    Make.Caption(window, "Head" .. column[2], column[1], column[2], 56, 70, Make.Gold)
end
local list = GUI:ListBoxCreate(window, "GUI_LIST_MAIL", 30, 86, width - 58, 354)
GUI:WndSetFontSize(list, 16)
Make.SmallButton(window, "GUI_PREV", "上一页", 24, 457)
local page = GUI:EditCreate(window, "GUI_PAGE", 112, 464, 60, 26)
GUI:WndSetTextColorM(page, Make.Ink)
Make.SmallButton(window, "GUI_NEXT", "下一页", 176, 457)
Make.Button(window, "GUI_OPEN", "打开", 24, 510)
Make.Button(window, "GUI_DELETE", "删除", 156, 510)
Make.Button(window, "GUI_DELALL", "删除本页", 288, 510)
