-- Free points for seven attributes: one by one between the numbers, many at once outside.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "加点", 460, 452)
GUI:WndSetIsESCClose(window, true)
Make.Close(window, "Close", 418)
for i, name in ipairs({ "生命", "法力", "攻击", "魔法", "道术", "物防", "魔防" }) do
    local y = 16 + i * 40
    Make.Caption(window, "Name" .. i, name, 30, y, 70)
    for _, key in ipairs({ { "ESub", "-10", 110 }, { "Sub", "-", 168 }, { "Add", "+", 320 }, { "EAdd", "+10", 378 } }) do
        GUI:WndSetTextM(Make.Key(window, key[1] .. i - 1, key[3], y - 4, 50), key[2])
    end
    Make.Caption(window, "Edit" .. i - 1, "", 224, y, 90)
end
Make.Caption(window, "FreeName", "还能加", 30, 342, 70, Make.Gold)
Make.Caption(window, "Edit7", "", 224, 342, 90)
Make.Button(window, "OK", "确定", 100, 394)
Make.Button(window, "Cancle", "算了", 240, 394)
