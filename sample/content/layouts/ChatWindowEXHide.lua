-- The newest lines of the chat, while its window is put away.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
local width, height = 420, 126
GUI:WndSetPosM(window, 290, LuaRet[2] - height - 12)
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "Frame", 1900300030, 0, 0, width, height)
local text = Make.Text(window, "ChatContentRE", 12, 8, width - 24, height - 16)
GUI:WndSetFlagsM(text, 64)
GUI:WndSetVisible(window, false) -- the chat is open at first

function ChatWindowEXHide_OnShowWndBtnUp()
    ShowChat(true)
end
