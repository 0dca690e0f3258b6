-- The newest lines of the chat. A tap on them or on the bubble opens it whole.
local window = LuaGlobal.AttachPartent
UI:Lua_GetScreenSize()
local height = 94
local width = math.min(LuaRet[1] - 640 - 290, 600)
GUI:WndSetPosM(window, 290, LuaRet[2] - height - 12)
GUI:WndSetSizeM(window, width, height)
Make.Frame(window, "Frame", 1900300060, 34, 0, width - 34, height)
Make.Text(window, "ChatContentRE", 76, 8, width - 88, 104) -- the game makes whole lines of it: three
GUI:WndSetFlagsM(GUI:WndFindChildM(window, "ChatContentRE"), 64)
local open = Make.Touchable(GUI:ButtonCreate(window, "Open", 1861100610, 0, 13), 84, 94)
GUI:WndRegistScript(open, 1003, "ChatWindowEXHide_OnShowWndBtnUp")

function ChatWindowEXHide_OnShowWndBtnUp()
    ShowChat(true)
end
