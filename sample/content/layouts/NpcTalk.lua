-- Who talks, and the way out. The game draws the frame around what is said.
local window = LuaGlobal.AttachPartent
GUI:WndSetIsESCClose(window, true)
GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "Plaque", 1900300010, 0, -32), false)
Make.Words(window, "NpcName", "", 0, -19, 300, 30, 22, Make.Gold)
Make.Close(window, "Close", 0, 0)
GUI:WndAddTimer(window, 1, 40, "Talk.Place")
-- The room around the text, which keeps it from the X; between its lines, so that each answer can be hit; and the height
-- of a quest's row.
local margins = GUI:WndCreateWnd(window, "Margins", 0, 44, 30)
GUI:WndSetUserData(margins, 18, 0)
GUI:WndSetUserData(margins, 46, 1)
