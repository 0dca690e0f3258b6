-- All maps, each where it lies on the island.
local window = LuaGlobal.AttachPartent
local width, height = 900, 540
Make.Panel(window, "浮灯洲", width, height)
GUI:WndSetIsESCClose(window, true)
GUI:WndSetCanRevMsg(GUI:ImageCreate(window, "Island", 1861100500, 22, 44), false)
for _, name in ipairs({ { "苇桥镇", 150, 330 }, { "晚汀野", 564, 336 } }) do
    Make.Caption(window, name[1], name[1], name[2], name[3], 162, Make.Gold)
end
Make.Close(window, "CloseBtn", width - 42)
