-- What goes on today, and beside it all about the one that is tapped.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "活动", 1010, 640)
Make.Close(window, "CloseBtn", 968)
for i, tab in ipairs({ { "BtnPageFirst", "今天" }, { "BtnPageSecond", "现在" } }) do
    GUI:WndRegistScriptEx(Make.Tab(window, tab[1], tab[2], i * 104 - 80, 34), 1002, "Family.ShowCampaigns", "")
end
for i = 1, 8 do
    local row = GUI:WndCreateWnd(window, "Row" .. i, 0, 24, 4 + i * 68)
    GUI:WndSetSizeM(row, 580, 64)
    Make.Frame(row, "Back", 1900300030, 0, 0, 580, 64)
    GUI:WndSetSizeM(GUI:ButtonCreate(row, "More", 0, 0, 0), 470, 64)
    for _, cell in ipairs({ { "Name", 16, 3, 200 }, { "Time", 16, 31, 200 }, { "Level", 226, 3, 110 },
        { "Count", 226, 31, 110 }, { "State", 346, 17, 120 } }) do
        Make.Label(row, cell[1], "", cell[2], cell[3], cell[4], cell[1] == "Name" and Make.Gold or Make.Ink)
    end
    Make.SmallButton(row, "Join", "参加", 482, 17)
    GUI:WndSetVisible(row, false)
end
Make.Frame(window, "DetailFrame", 1900300030, 620, 72, 366, 480)
Make.Label(window, "CampaignNPCEdit", "", 640, 86, 326, Make.Gold)
Make.Text(window, "CampaignDescRE", 640, 126, 326, 220)
Make.Caption(window, "Award", "奖励", 640, 360, 326, Make.Gold)
Make.Text(window, "CampaignAwardRE", 640, 396, 326, 144)
Make.Check(window, "AutoPopTipCB", "不再自动提醒", 630, 578)
