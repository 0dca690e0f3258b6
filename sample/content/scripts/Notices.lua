-- Short lines in the middle of the upper half, which go by themselves. The game calls these by their names.
function win_msg_up(text)
    UI:Lua_GetScreenSize()
    local width = 460
    local notice = GUI:WndCreateWnd(0, "Notice", 0, (LuaRet[1] - width) / 2, LuaRet[2] * 0.2)
    GUI:WndSetSizeM(notice, width, 50)
    GUI:WndSetCanRevMsg(notice, false)
    Make.Frame(notice, "Frame", 1900300030, 0, 0, width, 50)
    Make.Caption(notice, "Text", text, 10, 10, width - 20, Make.Gold)
    GUI:WndAddTimer(notice, 7, 2500, "CloseNotice")
end

function CloseNotice(notice)
    GUI:WndClose(notice)
end
