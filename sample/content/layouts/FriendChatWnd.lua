-- A talk with one friend. The list of all that was said opens 330 to the right.
local window = LuaGlobal.AttachPartent
local width, height = 328, 430
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.SmallButton(window, "MinBtn", "收起", width - 132, 14)
Make.Close(window, "CloseBtn", width - 42, 16)
GUI:WndSetSizeM(GUI:ImageCreate(window, "AvatarImg", 0, 20, 20), 52, 52)
Make.Caption(window, "NameEdit", "", 76, 18, 120, Make.Gold)
Make.Caption(window, "ProfessionEdit", "", 76, 46, 70)
Make.Caption(window, "GradeEdit", "", 146, 46, 60)
Make.Frame(window, "TalkFrame", 1900300030, 16, 82, width - 32, 232)
Make.Text(window, "ContentRE", 26, 92, width - 54, 212)
Make.Field(window, "FriendChatWndInputEdit", 28, 332, width - 56, 255)
Make.SmallButton(window, "ChatRecordBtn", "记录", 20, 376)
Make.SmallButton(window, "ChatCloseBtn", "关闭", 122, 376)
Make.SmallButton(window, "ChatSendBtn", "发送", 224, 376)
