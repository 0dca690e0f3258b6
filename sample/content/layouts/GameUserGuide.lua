-- Topics at the left, the text at the right.
local window = LuaGlobal.AttachPartent
GUI:WndSetUserData(GUI:TreeCreate(window, "Tree", 196, 60, 200, 548), Make.Finger, 0)
GUI:ScrollBarVCreate(window, "TreeScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, 400, 60, 548)
Make.Label(window, "ItemName", "", 436, 60, 440, Make.Gold)
Make.Text(window, "ItemDesc", 436, 100, 440, 508)
