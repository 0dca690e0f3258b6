-- Unrolls the last announcement once more.
local window = LuaGlobal.AttachPartent
GUI:WndSetSizeM(window, 48, 48)
GUI:WndSetSizeM(GUI:ButtonCreate(window, "AnnReplayBtn", 1855021000, 0, 0), 48, 48)
