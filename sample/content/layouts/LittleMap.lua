-- The map in the corner.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, LuaRet[1] - 222, 2)
local map = GUI:ImageCreate(window, "MapImage", 0, 8, 8)
GUI:WndSetSizeM(map, 200, 172)
GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "LittleMapBack", 1861100020, 0, 0), false)
local function Words(id, x, y, width, size, color)
    GUI:WndSetFontSize(Make.Caption(window, id, "", x, y, width, color, size + 4), size)
end
Words("MapName", 28, 5, 160, 16, Make.Gold)
Words("ZoneInfo", 32, 172, 80, 14)
Words("PlayerPos", 112, 172, 70, 14)
GUI:ImageCreate(window, "NetworkStatus", 1900500081, 184, 150)
local function Button(id, image, x)
    GUI:ButtonSetScale(GUI:ButtonCreate(window, id, image, x, 190), 7500, 7500)
end
Button("BigMap", 1861100190, 156)
Button("Campaign", 1861100180, 106)
GUI:ButtonCreate(window, "ShowLittleMap", 1900500068, 4, 194)
