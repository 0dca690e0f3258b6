-- Topics at the left, the text at the right.
local window = LuaGlobal.AttachPartent
GUI:TreeCreate(window, "Tree", 190, 70, 180, 480)
GUI:ScrollBarVCreate(window, "TreeScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, 376, 70, 480)
local title = GUI:EditCreate(window, "ItemName", 410, 70, 430, 28)
GUI:WndSetTextColorM(title, Make.Gold)
Make.Text(window, "ItemDesc", 410, 110, 430, 440)
