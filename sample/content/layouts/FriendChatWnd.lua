-- A talk with one friend. The list of all that was said opens 330 to the right.
local window = LuaGlobal.AttachPartent
local width, height = 328, 470
GUI:WndSetSizeM(window, width, height)
GUI:WndSetIsESCClose(window, true)
Make.Frame(window, "GUI_2", 1900300000, 0, 0, width, height)
Make.SmallButton(window, "MinBtn", "收起", width - 142, 20)
Make.Close(window, "CloseBtn", width - 42, 20)
GUI:WndSetSizeM(GUI:ImageCreate(window, "AvatarImg", 0, 20, 18), 52, 52)
Make.Label(window, "NameEdit", "", 80, 14, 104, Make.Gold)
Make.Label(window, "ProfessionEdit", "", 80, 42, 50)
Make.Label(window, "GradeEdit", "", 132, 42, 50)
Make.Frame(window, "TalkFrame", 1900300030, 16, 82, width - 32, 246)
Make.Text(window, "ContentRE", 26, 92, width - 54, 226)
Make.Field(window, "FriendChatWndInputEdit", 28, 348, width - 56, 255)
Make.SmallButton(window, "ChatRecordBtn", "记录", 20, 412)
Make.SmallButton(window, "ChatCloseBtn", "关闭", 122, 412)
Make.SmallButton(window, "ChatSendBtn", "发送", 224, 412)
