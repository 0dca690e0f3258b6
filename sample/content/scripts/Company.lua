-- Friends, teams and letters: what other players ask for.
Company = {}

-- The stick is below the column.
LuaGlobal.TeamMemberWindowRows = 3

function Company.Open(_, _, _, _, command)
    CL[command](CL)
end

-- To the member who is chosen in the team's window.
function Company.HandOver(button)
    local list = GUI:WndFindChildM(GUI:WndGetParentM(button), "MemberLB")
    CL:TransferTeamLeader(GUI:ListBoxGetString(list, GUI:ListBoxGetCurSelLine(list), 0))
end

-- Who asks waits at the upper edge, one below the other, until he is answered.
local function Ask(kind, name, text)
    local row = 0
    while GUI:WndFindWindow(0, kind .. row) ~= 0 do
        row = row + 1
    end
    local window = GUI:WndCreateWnd(0, kind .. row, 0, 440, 100 + row * 116)
    GUI:WndSetSizeM(window, 400, 110)
    Make.Frame(window, "Frame", 1900300000, 0, 0, 400, 110)
    Make.Caption(window, "Who", name .. text, 20, 16, 360, Make.Gold)
    for i, answer in ipairs({ { "Yes", "好" }, { "No", "不了" } }) do
        GUI:WndRegistScriptEx(Make.Button(window, answer[1], answer[2], i * 160 - 100, 62), 1003, "Company.Answer",
            kind .. "," .. (2 - i) .. "," .. name)
    end
end

function Company.Answer(button, _, _, _, answer)
    local kind, accepts, name = answer:match("(%a+),(%d),(.+)")
    CL[kind](CL, name, accepts == "1")
    GUI:WndClose(GUI:WndGetParentM(button))
end

Listen(LUA_EVENT_ONTEAMINVITE, function(name)
    Ask("AcceptTeamInvite", name, " 邀请你加入队伍")
end)
Listen(LUA_EVENT_JOINTEAM, function(name)
    Ask("AcceptApplyTeam", name, " 想加入你的队伍")
end)
-- All were answered another way.
Listen(LUA_EVENT_ONTEAMINVITEOVER, function()
    for row = 0, 9 do
        local window = GUI:WndFindWindow(0, "AcceptTeamInvite" .. row)
        if window ~= 0 then
            GUI:WndClose(window)
        end
    end
end)
