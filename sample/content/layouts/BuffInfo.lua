-- A state of somebody: how many of it, and how long yet. The picture stands already.
local window = LuaGlobal.AttachPartent
GUI:WndSetTipFunction(GUI:WndFindChildM(window, "BuffImage"), "tipLayoutFunctionBuff")
GUI:EditCreate(window, "BuffCount", 0, 0, 24, 16)
GUI:EditCreate(window, "BuffTime", 0, 0, 32, 14)
