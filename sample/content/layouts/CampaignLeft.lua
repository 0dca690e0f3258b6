-- Before one leaves: what one would miss.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "还有这些活动", 740, 500)
Make.Close(window, "CloseBtn", 698)
Make.Frame(window, "ListFrame", 1900300030, 20, 50, 370, 372)
GUI:ListBoxSetDefaultColor(GUI:ListBoxCreate(window, "CampaignList", 32, 60, 232, 352), 2, Make.Ink)
GUI:ScrollBarVCreate(window, "VScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, 362, 58, 356)
for i = 0, 8 do
    Make.SmallButton(window, "BtnJoin" .. i, "参加", 272, 60 + i * 39)
end
Make.Frame(window, "DetailFrame", 1900300030, 404, 50, 316, 372)
GUI:WndSetTextColorM(GUI:EditCreate(window, "CampaignNPCEdit", 420, 62, 284, 28), Make.Gold)
Make.Text(window, "CampaignDescRE", 420, 100, 284, 190)
Make.Text(window, "CampaignAwardRE", 420, 310, 284, 100)
Make.Button(window, "ReturnGame", "再玩一会", 180, 444)
Make.Button(window, "ExitGame", "", 430, 444)
