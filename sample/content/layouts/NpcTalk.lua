-- Who talks, and the way out. The game draws the frame around what is said.
local window = LuaGlobal.AttachPartent
local name = Make.Caption(window, "NpcName", "", 20, -34, 260, Make.Gold)
local close = Make.Close(window, "Close", 0, 0)
GUI:WndAddTimer(window, 1, 40, "Talk.PlaceClose")
