-- VIP: what the levels bring.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "VIP", 800, 570)
Make.Close(window, "Close", 758)
for level = 0, 7 do
    Make.Caption(window, "VIP" .. level, "VIP " .. level, 24, 35, 90, Make.Gold, Make.Finger)
    GUI:WndSetCanRevMsg(GUI:WndFindChildM(window, "VIP" .. level), true)
    Make.SmallButton(window, "BtnFilter" .. level, level == 0 and "全部" or "VIP " .. level, 24 + level * 95, 134)
end
Make.Text(window, "Desc", 120, 44, 620, 70)
for i = 0, 7 do
    GUI:WndCreateWnd(window, "VipAction" .. i, 0, 56 + i % 4 * 180, 192 + math.floor(i / 4) * 150)
end
Make.Button(window, "BtnPrev", "上一页", 200, 514)
Make.Caption(window, "EditPage", "", 326, 514, 80)
Make.Button(window, "BtnNext", "下一页", 412, 514)
Make.Button(window, "BtnBuyVip", "升级", 640, 514)
