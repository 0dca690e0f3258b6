-- Before one leaves: what one would miss.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "还有这些活动", 720, 450)
GUI:ButtonCreate(window, "CloseBtn", 1906300005, 678, 14)
Make.Frame(window, "ListFrame", 1900300030, 20, 50, 350, 320)
GUI:ListBoxSetDefaultColor(GUI:ListBoxCreate(window, "CampaignList", 32, 60, 236, 300), 2, Make.Ink)
GUI:ScrollBarVCreate(window, "VScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, 344, 58, 304)
for i = 0, 8 do
    Make.SmallButton(window, "BtnJoin" .. i, "参加", 272, 60 + i * 34)
end
Make.Frame(window, "DetailFrame", 1900300030, 384, 50, 316, 320)
GUI:WndSetTextColorM(GUI:EditCreate(window, "CampaignNPCEdit", 400, 62, 284, 28), Make.Gold)
Make.Text(window, "CampaignDescRE", 400, 100, 284, 160)
Make.Text(window, "CampaignAwardRE", 400, 276, 284, 84)
Make.Button(window, "ReturnGame", "再玩一会", 170, 392)
Make.Button(window, "ExitGame", "", 400, 392)
