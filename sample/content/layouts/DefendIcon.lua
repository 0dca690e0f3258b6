-- The lock beside the player's head.
local window = LuaGlobal.AttachPartent
local button = GUI:ButtonCreate(window, "BtnDefend", 1861100220, 0, 0)
GUI:ButtonSetScale(button, 7000, 7000)
