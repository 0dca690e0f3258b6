-- Ten rows: which potion, below which threshold, how often.
local window = LuaGlobal.AttachPartent
Make.Check(window, "DataType", "按百分比", 196, 62)
for i, title in ipairs({ "低于", "间隔（毫秒）", "药品" }) do
    Make.Caption(window, "Title" .. i, title, ({ 356, 488, 640 })[i], 62, 130, Make.Gold)
end
for row = 0, 9 do
    local y = 114 + row * 50
    local kind = row < 4 and "生命" or row < 8 and "法力" or "受击"
    Make.Check(window, "Check" .. row, kind, 196, y)
    Make.Field(window, "HPEdit" .. row, 380, y, 80, 6)
    Make.Field(window, "DelayEdit" .. row, 512, y, 80, 6)
    Make.Choice(window, "Combox" .. row, 644, y, 190)
end
