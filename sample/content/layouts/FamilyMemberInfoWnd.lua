-- One of the members.
local window = LuaGlobal.AttachPartent
Make.Frame(window, "GUI_2", 1900300000, 0, 0, 270, 330)
GUI:WndSetSizeM(window, 270, 330)
Make.Close(window, "Close", 228)
for i, name in ipairs({ "名字", "等级", "封号", "贡献", "总贡献", "击败", "加入于" }) do
    Make.Caption(window, "Name" .. i, name, 16, 10 + i * 38, 80)
    GUI:WndSetTextColorM(GUI:EditCreate(window, "Edit" .. i - 1, 108, 12 + i * 38, 140, 26), Make.Gold)
end
