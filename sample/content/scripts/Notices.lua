-- Short lines in the middle of the upper half, over every window, which go by themselves. The game calls these by their
-- names.
function win_msg_up(text)
    UI:Lua_GetScreenSize()
    local screenWidth = LuaRet[1]
    local width = math.min(math.max(CL:GetRichEditFontStrWidth("system", text) + 80, 300), screenWidth - 80)
    local before = GUI:WndFindWindow(0, "Notice")
    if before ~= 0 then
        GUI:WndClose(before)
    end
    local notice = GUI:WndCreateWnd(0, "Notice", 0, (screenWidth - width) / 2, 0)
    PlaceNotice()
    GUI:WndSetSizeM(notice, width, 52)
    GUI:WndSetCanRevMsg(notice, false)
    Make.Frame(notice, "Frame", 1900300050, 0, 0, width, 52)
    Make.Caption(notice, "Text", text, 10, 11, width - 20, Make.Gold)
    GUI:SetLocalZOrder(notice, 50)
    GUI:WndAddTimer(notice, 7, 2500, "CloseNotice")
end

-- Above the titles of windows, but below what the system refuses; and both below the tips of things.
function PlaceNotice()
    local notice, refusals = GUI:WndFindWindow(0, "Notice"), GUI:WndFindWindow(0, "GameMainInterface,SysMsgWindow")
    local lower, y = math.max(Tips.LowerEdge() - 56, 0), 62
    if refusals ~= 0 then
        GUI:WndGetPosM(refusals)
        GUI:WndSetPosM(refusals, LuaRet[1], lower - 4)
        y = GUI:WndGetVisible(GUI:WndFindChildM(refusals, "Back")) and 132 or 62
    end
    if notice ~= 0 then
        GUI:WndGetPosM(notice)
        GUI:WndSetPosM(notice, LuaRet[1], lower + y)
    end
end

function CloseNotice(notice)
    GUI:WndClose(notice)
end

-- What the system says in the chat. Windows lie over its last lines, so it is said over them too.
function mobile_syschat_to_topwnd(text)
    if GUI:WndFindWindow(0, "Curtain") == 0 and Hud.TopWindow() then
        win_msg_up((text:gsub("#[^#]*#", "")))
    end
end
