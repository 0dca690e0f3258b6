-- What is sold or repaired: the things that can be, and the one in hand.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "柜台", 560, 480)
GUI:WndSetIsESCClose(window, true)
Make.Close(window, "Close", 518)
Make.Frame(window, "ListFrame", 1900300030, 22, 50, 290, 404)
local list = GUI:ImageCreate(window, "ItemList", 0, 30, 58)
GUI:WndSetSizeM(list, 274, 388)
local Rows = 20
GUI:WndSetUserData(list, Rows, 0)
for i = 0, Rows - 1 do
    local x, y = i % 4 * 68, math.floor(i / 4) * 76
    GUI:ItemCtrlCreate(list, "Item" .. i, 1904600000, x, y, 64, 64)
    local back = GUI:ButtonCreate(list, "ItemBack" .. i, 0, x, y) -- takes the tap
    GUI:WndSetSizeM(back, 64, 64)
end
GUI:ItemCtrlCreate(window, "Item", 1904600000, 400, 70, 64, 64)
Make.Caption(window, "name", "", 330, 142, 204, Make.Gold)
Make.Text(window, "info", 330, 176, 204, 150)
Make.Caption(window, "Edit", "", 330, 350, 204)
Make.Button(window, "OK", "", 372, 400)
