-- The player walks or fights by himself.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, LuaRet[1] / 2 - 130, LuaRet[2] - 224)
GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "Back", 1861100042, 0, 0), false)
GUI:WndSetUserData(window, 1861000004, 0)
GUI:WndSetUserData(window, 1861100032, 1)
local effect = GUI:ImageCreate(window, "EffectImage", 1861000004, 112, 4)
GUI:ImageSetFitSize(effect, true)
GUI:WndSetSizeM(effect, 36, 36)
GUI:WndSetCanRevMsg(effect, false)
GUI:ButtonSetScale(GUI:ButtonCreate(window, "FlyShoes", 1861100180, 210, -8), 8000, 8000)
