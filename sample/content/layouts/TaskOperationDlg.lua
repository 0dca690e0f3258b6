-- A person's quest: its name above, what is said and given in the middle, and what the player answers.
local window = LuaGlobal.AttachPartent
Make.Panel(window, "", 420, 500)
GUI:WndSetIsESCClose(window, true)
Make.Caption(window, "QuestName", "", 60, -9, 300, Make.Gold)
local area = GUI:WndCreateWnd(window, "TaskOpDisplayArea", 0, 30, 56)
GUI:WndSetSizeM(area, 350, 376)
GUI:ScrollBarVCreate(window, "ScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, 386, 56, 376)
Make.Button(window, "Confirm", "接下", 70, 446)
Make.Button(window, "Finish", "交付", 70, 446)
Make.Button(window, "FinishDisable", "还没做完", 70, 446)
Make.Button(window, "Cancel", "以后再说", 230, 446)
local close = Make.Close(window, "Close", 378)
