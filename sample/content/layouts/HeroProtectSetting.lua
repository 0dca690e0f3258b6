-- When the hero drinks what, and when he goes home.
local window = LuaGlobal.AttachPartent
Make.Check(window, "DataType", "按百分比", 24, 14)
for i, title in ipairs({ "低于", "间隔（毫秒）", "药品" }) do
    Make.Caption(window, "Title" .. i, title, 60 + i * 120, 10, 124, Make.Gold)
end
for row = 0, 9 do
    local y = 46 + row * 41
    local kind = row < 4 and "生命" or row < 8 and "法力" or row == 8 and "重伤回家" or "法尽回家"
    Make.Check(window, "Check" .. row, kind, 24, y)
    Make.Field(window, "HPEdit" .. row, 208, y, 62, 6)
    if row < 8 then
        Make.Field(window, "DelayEdit" .. row, 326, y, 62, 6)
        Make.Choice(window, "Combox" .. row, 440, y, 90)
    end
end
