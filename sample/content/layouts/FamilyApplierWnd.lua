-- Those who want to join.
local window = LuaGlobal.AttachPartent
Make.Empty(Family.Rows(window, "ApplierLB", 560, { { "AcceptBtn", "同意", 226 }, { "RefuseBtn", "拒绝", 126 } }),
    "现在没有人想加入。")
GUI:WndSetTextM(GUI:WndFindChildM(window, "Title"), "申请加入")
Make.Label(window, "NumberTitle", "人数", 28, 14, 50)
Make.Label(window, "NumEdit", "", 80, 14, 60, Make.Gold)
Make.Button(window, "ClearList", "全部拒绝", 416, 582)
