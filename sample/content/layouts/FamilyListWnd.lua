-- The families that one can join. Or one founds another.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "家族名册", 470, 450)
Make.Close(window, "CloseBtn", 428)
Family.List(window, "FamilyLB", "", 20, 76, 340, 296)
GUI:ImageCreate(window, "LBSplit0", 0, 40, 76)
GUI:ImageCreate(window, "LBSplit1", 0, 200, 76)
Make.SmallButton(window, "ApplyBtn", "申请", 370, 84)
Make.Caption(window, "NumberTitle", "共", 20, 42, 40)
GUI:WndSetTextColorM(GUI:EditCreate(window, "NumEdit", 64, 46, 60, 26), Make.Gold)
Family.Pager(window, 20, 388)
GUI:WndRegistScriptEx(Make.Button(window, "Found", "立家族", 330, 386), 1003, "Family.Ask", "found")
