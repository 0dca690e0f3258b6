-- Free points for seven attributes: one by one between the numbers, many at once outside.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "加点", 520, 540)
GUI:WndSetIsESCClose(window, true)
Make.Close(window, "Close", 478)
for i, name in ipairs({ "生命", "法力", "攻击", "魔法", "道术", "物防", "魔防" }) do
    local y = i * 54 - 10
    Make.Label(window, "Name" .. i, name, 34, y, 60)
    for _, key in ipairs({ { "ESub", "-10", 100 }, { "Sub", "-", 172 }, { "Add", "+", 344 }, { "EAdd", "+10", 416 } }) do
        GUI:WndSetTextM(Make.Key(window, key[1] .. i - 1, key[3], y - 9, 64), key[2])
    end
    Make.Caption(window, "Edit" .. i - 1, "", 240, y, 100)
end
Make.Label(window, "FreeName", "还能加", 34, 430, 70, Make.Gold)
Make.Caption(window, "Edit7", "", 240, 430, 100, Make.Gold)
Make.Foot(window, { { "OK", "确定" }, { "Cancle", "算了" } })
