-- When the hero drinks what, and when he goes home.
local window = LuaGlobal.AttachPartent
Make.Check(window, "DataType", "按百分比", 20, 14)
for i, title in ipairs({ "低于", "间隔（毫秒）", "药品" }) do
    Make.Caption(window, "Title" .. i, title, ({ 166, 268, 420 })[i], 14, 130, Make.Gold)
end
for row = 0, 9 do
    local y = 64 + row * 50
    local kind = row < 4 and "生命" or row < 8 and "法力" or row == 8 and "重伤回家" or "法尽回家"
    Make.Check(window, "Check" .. row, kind, 20, y)
    Make.Field(window, "HPEdit" .. row, 196, y, 70, 6)
    if row < 8 then
        Make.Field(window, "DelayEdit" .. row, 298, y, 70, 6)
        Make.Choice(window, "Combox" .. row, 400, y, 130)
    end
end
