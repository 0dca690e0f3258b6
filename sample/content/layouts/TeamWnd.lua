-- The player's team.
local window = LuaGlobal.AttachPartent
local width, height = 360, 440
Make.Panel(window, "队伍", width, height)
Make.Close(window, "CloseBtn", width - 42)
Make.Caption(window, "LeaderName", "队长", 24, 40, 60, Make.Gold)
Make.Frame(window, "LeaderFrame", 1900300030, 90, 38, 200, 36)
GUI:EditCreate(window, "LeaderEdit", 104, 44, 170, 26)
Make.Frame(window, "ListFrame", 1900300030, 22, 84, width - 44, 190)
local list = GUI:ListBoxCreate(window, "MemberLB", 32, 94, width - 88, 170)
GUI:ListBoxSetOffsetY(list, 12)
GUI:ListBoxSetDefaultColor(list, 2, Make.Ink)
GUI:ScrollBarVCreate(window, "VScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, width - 50, 94, 170)
Make.Check(window, "AllowCB", "让别人邀请我", 30, 286)
Make.Button(window, "NewBtn", "组建队伍", 40, 322)
Make.Button(window, "AddBtn", "邀请", 200, 322)
Make.Button(window, "DelBtn", "请离", 40, 372)
Make.Button(window, "LeaveBtn", "离开队伍", 200, 372)
GUI:WndRegistScript(Make.SmallButton(window, "HandOver", "让位", 240, 282), 1003, "Company.HandOver")
