-- The menu presses this button; it isn't seen.
local window = LuaGlobal.AttachPartent
GUI:ButtonCreate(window, "BtnDefend", 1861100220, 0, 0)
