-- What the family says.
local window = LuaGlobal.AttachPartent
Family.Page(window)
Family.Text(window, "ChatContentRE", "ChatVScrBar", "", 16, 20, 830, 534)
