-- What the player wears, around himself.
local window = LuaGlobal.AttachPartent
GUI:WndSetPosM(window, 0, 84)
Worn.Page(window, 588, 0)
Worn.Experience(window, 152, 402, 284)
CL:GetPlayerSelfPropBase(1)
GUI:WndSetTextM(GUI:WndFindChildM(window, "RoleName"), LuaRet or "")
