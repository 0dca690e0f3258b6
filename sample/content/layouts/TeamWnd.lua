-- The player's team.
local window = LuaGlobal.AttachPartent
local width, height = 400, 560
Make.Panel(window, "队伍", width, height)
Make.Close(window, "CloseBtn", width - 42)
Make.Label(window, "LeaderName", "队长", 30, 44, 50, Make.Gold)
Make.Label(window, "LeaderEdit", "", 84, 44, 200)
Make.Frame(window, "ListFrame", 1900300030, 22, 84, width - 44, 260)
local members = Make.Empty(Make.List(window, "MemberLB", 32, 94, width - 88, 240), "还没有队友。\n点“组建队伍”，请一位来。")
GUI:WndRegistScript(members, 1700, "Company.LightRow")
GUI:ScrollBarVCreate(window, "VScrollBar", 1900100104, 1900100108, 1900100100, 1900100120, width - 50, 94, 240)
Make.Check(window, "AllowCB", "让别人邀请我", 30, 366)
GUI:WndRegistScript(Make.SmallButton(window, "HandOver", "让位", width - 114, 366), 1003, "Company.HandOver")
Make.Button(window, "NewBtn", "组建队伍", 60, 430)
Make.Button(window, "AddBtn", "邀请", 220, 430)
Make.Button(window, "DelBtn", "请离", 60, 490)
Make.Button(window, "LeaveBtn", "离开队伍", 220, 490)
