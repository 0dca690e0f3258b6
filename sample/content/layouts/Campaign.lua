-- What goes on today, and all about the chosen one.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "活动", 860, 580)
Make.Close(window, "CloseBtn", 818)
for i, tab in ipairs({ { "BtnPageFirst", "今天" }, { "BtnPageSecond", "现在" } }) do
    GUI:WndRegistScriptEx(Make.Tab(window, tab[1], tab[2], i * 100 - 80, 24), 1002, "Family.ShowCampaigns", "")
end
for i = 1, 8 do
    local row = GUI:WndCreateWnd(window, "Row" .. i, 0, 20, 18 + i * 42)
    GUI:WndSetSizeM(row, 820, 40)
    Make.Frame(row, "Back", 1900300030, 0, 0, 820, 40)
    local x = 10
    for _, cell in ipairs({ { "Name", 150 }, { "Time", 150 }, { "Level", 100 }, { "Count", 80 }, { "State", 130 } }) do
        Make.Caption(row, cell[1], "", x, 5, cell[2], cell[1] == "Name" and Make.Gold or Make.Ink)
        x = x + cell[2]
    end
    Make.SmallButton(row, "More", "详情", 640, 6)
    Make.SmallButton(row, "Join", "参加", 728, 6)
    GUI:WndSetVisible(row, false)
end
Make.Frame(window, "DetailFrame", 1900300030, 20, 410, 820, 118)
GUI:WndSetTextColorM(GUI:EditCreate(window, "CampaignNPCEdit", 36, 420, 160, 28), Make.Gold)
Make.Text(window, "CampaignDescRE", 210, 422, 390, 100)
Make.Text(window, "CampaignAwardRE", 620, 422, 200, 100)
Make.Check(window, "AutoPopTipCB", "不再自动提醒", 24, 538)
