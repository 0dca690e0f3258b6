-- The map in the corner, below its name, and to the left what leads elsewhere: the menu, the map of everything, and what
-- goes on today.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, LuaRet[1] - 222, 4)
local map = GUI:ImageCreate(window, "MapImage", 0, 5, 42)
GUI:WndSetSizeM(map, 206, 148)
GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "LittleMapBack", 1861100020, 0, 38), false)
GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "NamePlate", 1861100022, 0, 0), false)
Make.Words(window, "MapName", "", 8, 3, 164, 32, 20, Make.Gold)
Make.Words(window, "ZoneInfo", "", 8, 194, 92, 26, 18)
Make.Words(window, "PlayerPos", "", 104, 194, 78, 26, 18)
GUI:ImageCreate(window, "NetworkStatus", 1900500081, 184, 199)
Make.Touchable(GUI:ButtonCreate(window, "ShowLittleMap", 1900500068, 170, 1), 64, 52)

local function Button(id, image, place)
    return Make.Touchable(GUI:ButtonCreate(window, id, image, -place * 78, 4), 78, 80)
end
GUI:WndRegistScript(Button("Menu", 1861100600, 1), 1003, "Menu.Toggle")
for place, button in ipairs({ { "BigMap", 1861100190 }, { "Campaign", 1861100180 } }) do
    GUI:WndAddProperty(Button(button[1], button[2], place + 1), "stays_when_folded", "1")
end
Menu.Badge(window, "MenuNews", -30, -2, 0)
