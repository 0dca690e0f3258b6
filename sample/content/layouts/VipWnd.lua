-- VIP: what the levels bring.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "VIP", 760, 540)
Make.Close(window, "Close", 718)
for level = 0, 7 do
    Make.Caption(window, "VIP" .. level, "VIP " .. level, 24, 44, 90, Make.Gold)
    GUI:WndSetCanRevMsg(GUI:WndFindChildM(window, "VIP" .. level), true)
    local filter = GUI:ButtonCreate(window, "BtnFilter" .. level, 1931800008, 24 + level * 88, 130)
    GUI:WndSetTextM(filter, level == 0 and "全部" or "VIP " .. level)
    GUI:WndSetTextColorM(filter, Make.Warm)
end
Make.Text(window, "Desc", 120, 44, 600, 70)
for i = 0, 7 do
    GUI:WndCreateWnd(window, "VipAction" .. i, 0, 40 + i % 4 * 175, 184 + math.floor(i / 4) * 140)
end
Make.Button(window, "BtnPrev", "上一页", 190, 484)
Make.Caption(window, "EditPage", "", 316, 484, 80)
Make.Button(window, "BtnNext", "下一页", 402, 484)
Make.Button(window, "BtnBuyVip", "升级", 600, 484)
