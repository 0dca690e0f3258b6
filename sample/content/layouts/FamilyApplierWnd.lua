-- Those who want to join.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "申请加入", 470, 450)
Make.Close(window, "CloseBtn", 428)
local list = Family.List(window, "ApplierLB", "", 20, 76, 300, 296)
Make.SmallButton(window, "AcceptBtn", "同意", 326, 84)
Make.SmallButton(window, "RefuseBtn", "拒绝", 394, 84)
Make.Caption(window, "NumberTitle", "人数", 20, 42, 60)
GUI:WndSetTextColorM(GUI:EditCreate(window, "NumEdit", 84, 46, 60, 26), Make.Gold)
Family.Pager(window, 20, 388)
Make.Button(window, "ClearList", "全部拒绝", 330, 386)
