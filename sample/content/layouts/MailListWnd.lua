-- The mailbox: letters of the system, ten to a page.
local window = LuaGlobal.AttachPartent
local width, height = 560, 620
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.Title(window, "信箱", width)
Make.Close(window, "CLOSE", width - 42)
Make.Tab(window, "GUI_1", "来信", 26, 28)
Make.Frame(window, "ListFrame", 1900300030, 20, 58, width - 40, 424)
local columns = { 0, 64, 214, 352 }
for i, head in ipairs({ "来处", "寄信人", "日期", "还剩" }) do
    Make.Label(window, "Head" .. i, head, 32 + columns[i], 62, 100, Make.Gold)
end
local list = Make.List(window, "GUI_LIST_MAIL", 30, 94, width - 60, 380)
Make.Columns(list, columns)
Make.Empty(list, "信箱是空的。")
Make.SmallButton(window, "GUI_PREV", "上一页", 24, 500)
Make.Label(window, "GUI_PAGE", "", 118, 500, 70)
Make.SmallButton(window, "GUI_NEXT", "下一页", 190, 500)
Make.Foot(window, { { "GUI_OPEN", "打开" }, { "GUI_DELETE", "删除" }, { "GUI_DELALL", "删除本页" } })
