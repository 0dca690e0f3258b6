-- Ten rows: which potion, below which threshold, how often.
local window = LuaGlobal.AttachPartent
Make.Check(window, "DataType", "按百分比", 196, 68)
for i, title in ipairs({ "低于", "间隔（毫秒）", "药品" }) do
    Make.Caption(window, "Title" .. i, title, 262 + i * 128, 64, 130, Make.Gold)
end
for row = 0, 9 do
    local y = 106 + row * 45
    local kind = row < 4 and "生命" or row < 8 and "法力" or "受击"
    Make.Check(window, "Check" .. row, kind, 196, y)
    Make.Field(window, "HPEdit" .. row, 420, y, 70, 6)
    Make.Field(window, "DelayEdit" .. row, 548, y, 70, 6)
    Make.Choice(window, "Combox" .. row, 676, y, 120)
end
