-- What was said with a friend, beside the talk.
local window = LuaGlobal.AttachPartent
Make.Frame(window, "Frame", 1900300000, 0, 0, 300, 470)
local text = Make.Text(window, "FriendChatRecordRE", 16, 18, 270, 434)
GUI:WndSetFontSize(text, 18)
