-- One of the members.
local window = LuaGlobal.AttachPartent
Make.Frame(window, "GUI_2", 1900300000, 0, 0, 290, 350)
GUI:WndSetSizeM(window, 290, 350)
Make.Close(window, "Close", 248)
for i, name in ipairs({ "名字", "等级", "封号", "贡献", "总贡献", "击败", "加入于" }) do
    Make.Label(window, "Name" .. i, name, 24, 14 + i * 40, 80)
    Make.Label(window, "Edit" .. i - 1, "", 112, 14 + i * 40, 160, Make.Gold)
end
