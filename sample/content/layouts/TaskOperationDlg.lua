-- A person's quest: its name above, what is said and given in the middle, and what the player answers.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "", 440, 540)
GUI:WndSetPosM(window, 0, -2000) -- until Talk.FitQuest knows how high it is
GUI:WndSetIsESCClose(window, true)
Make.Words(window, "QuestName", "", 70, -19, 300, 30, 22, Make.Gold)
local area = GUI:WndCreateWnd(window, "TaskOpDisplayArea", 0, 34, 50)
GUI:WndSetSizeM(area, 366, 420)
GUI:ScrollBarVCreate(window, "ScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, 406, 54, 410)
for _, answer in ipairs({ { "Confirm", "接下" }, { "Finish", "交付" }, { "FinishDisable", "还没做完" } }) do
    Make.Button(window, answer[1], answer[2], 86, 483)
end
Make.Button(window, "Cancel", "以后再说", 234, 483)
Make.Close(window, "Close", 398)
