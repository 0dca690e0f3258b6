-- Before one leaves: what one would miss.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "还有这些活动", 840, 630)
Make.Close(window, "CloseBtn", 798)
Make.Frame(window, "ListFrame", 1900300030, 20, 50, 430, 500)
local Step = 54
local list = Make.List(window, "CampaignList", 34, 58, 290, 9 * Step)
Make.Columns(list, { 0, 190 })
GUI:ListBoxSetOffsetY(list, Step - 24)
Make.Empty(list, "今天没有别的活动了。")
GUI:WndAddTimer(list, 8, 300, "Family.ChooseFirst")
GUI:ScrollBarVCreate(window, "VScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, 424, 58, 484)
for i = 0, 8 do
    Make.SmallButton(window, "BtnJoin" .. i, "参加", 332, 70 + i * Step)
end
Make.Frame(window, "DetailFrame", 1900300030, 464, 50, 356, 500)
Make.Label(window, "CampaignNPCEdit", "", 484, 62, 316, Make.Gold)
Make.Text(window, "CampaignDescRE", 484, 100, 316, 240)
Make.Caption(window, "Award", "奖励", 484, 354, 316, Make.Gold)
Make.Text(window, "CampaignAwardRE", 484, 390, 316, 150)
Make.Foot(window, { { "ReturnGame", "再玩一会" }, { "ExitGame", "" } })
