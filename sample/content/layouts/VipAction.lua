-- One thing that VIP brings.
local window = LuaGlobal.AttachPartent
GUI:WndSetSizeM(window, 150, 132)
local icon = GUI:ImageCreate(window, "Icon", 0, 40, 0)
GUI:ImageSetFitSize(icon, true)
GUI:WndSetSizeM(icon, 64, 64)
Make.Button(window, "Button", "", 12, 84)
