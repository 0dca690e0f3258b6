-- The families that one can join. Or one founds another.
local window = LuaGlobal.AttachPartent
Family.Rows(window, "FamilyLB", 500, { { "ApplyBtn", "申请", 126 } })
GUI:WndSetTextM(GUI:WndFindChildM(window, "Title"), "家族名册")
GUI:ImageCreate(window, "LBSplit0", 0, 36, 50)
GUI:ImageCreate(window, "LBSplit1", 0, 216, 50)
Make.Label(window, "NumberTitle", "共", 28, 14, 30)
Make.Label(window, "NumEdit", "", 60, 14, 60, Make.Gold)
GUI:WndRegistScriptEx(Make.Button(window, "Found", "立家族", 356, 582), 1003, "Family.Ask", "found")
