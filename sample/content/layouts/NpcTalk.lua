-- Who talks, and the way out. The game draws the frame around what is said.
local window = LuaGlobal.AttachPartent
GUI:WndSetIsESCClose(window, true)
local name = Make.Caption(window, "NpcName", "", 20, -34, 260, Make.Gold)
local close = Make.Close(window, "Close", 0, 0)
GUI:WndAddTimer(window, 1, 40, "Talk.PlaceClose")
-- The room around the text, which keeps it from the X; between its lines, so that each answer can be hit; and the height
-- of a quest's row.
local margins = GUI:WndCreateWnd(window, "Margins", 0, 44, 30)
GUI:WndSetUserData(margins, 18, 0)
GUI:WndSetUserData(margins, 46, 1)
