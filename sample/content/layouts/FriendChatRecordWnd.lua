-- What was said with a friend, beside the talk.
local window = LuaGlobal.AttachPartent
Make.Frame(window, "Frame", 1900300000, 0, 0, 195, 318)
local text = Make.Text(window, "FriendChatRecordRE", 14, 16, 170, 286)
GUI:WndSetFontSize(text, 18)
