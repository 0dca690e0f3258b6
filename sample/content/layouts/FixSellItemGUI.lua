-- What is sold or repaired: the things that can be, and the one in hand.
local window = LuaGlobal.AttachPartent
local width, height = 606, 490
Make.Panel(window, "柜台", width, height)
UI:Lua_GetScreenSize() -- the bag has the other half
GUI:WndSetPosM(window, LuaRet[1] / 2 - width - 6, (LuaRet[2] - height) / 2)
GUI:WndSetIsESCClose(window, true)
Make.Close(window, "Close", width - 42)
Make.Frame(window, "ListFrame", 1900300030, 22, 50, 312, 416)
local list = GUI:WndCreateScrollWnd(window, "ItemList", 32, 60, 294, 396)
local Rows = 80
GUI:WndSetUserData(list, Rows, 0)
for i = 0, Rows - 1 do
    local x, y = i % 4 * 69, math.floor(i / 4) * 78
    GUI:ItemCtrlCreate(list, "Item" .. i, 1904600000, x, y, 64, 64)
    local back = GUI:ButtonCreate(list, "ItemBack" .. i, 0, x, y) -- takes the tap
    GUI:WndSetSizeM(back, 64, 64)
end
Make.OpenCell(GUI:ItemCtrlCreate(window, "Item", 1904600000, 434, 62, 64, 64))
Make.Caption(window, "name", "点左边的一件东西", 350, 132, 232, Make.Gold)
Make.Text(window, "info", 356, 170, 220, 170)
Make.Caption(window, "Edit", "", 350, 360, 232)
Make.Button(window, "OK", "", 406, 418)
