-- Friends, teams and letters: what other players ask for.
Company = Company or { asking = {}, window = 0, goneAt = 0 }

-- A letter that still holds something can't be thrown away: it stays until the server says that it is gone.
LuaGlobal.DisableDeleteNonEmptyMail = true
Listen(LUA_EVENT_MAILDELETE, function(_, isGone)
    if not isGone then
        win_msg_up("信里还有东西，收下以后才能删除")
    end
end)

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

-- The face beside a line of the chat.
function ShowPlayerInfo()
    CL:LogicLookInfo(LuaParam[1])
end

-- The whole row of who is chosen, not the cell that was hit.
function Company.LightRow(list)
    GUI:ListBoxSetFillAllLineBack(list, true)
end

-- Who asks waits at the upper edge, beside the chat, until he is answered, one after the other. The first one's window
-- is open.
local asking = Company.asking

local function Show()
    local ask = asking[1]
    if not ask or Company.window ~= 0 then
        return
    end
    local window = GUI:WndCreateWnd(0, ask.kind .. 0, 0, 600, 100)
    GUI:WndSetSizeM(window, 400, 110)
    Make.Frame(window, "Frame", 1900300000, 0, 0, 400, 110)
    Make.Caption(window, "Who", ask.text, 20, 16, 360, Make.Gold)
    for i, answer in ipairs({ { "Yes", "好" }, { "No", "不了" } }) do
        GUI:WndRegistScriptEx(Make.Button(window, answer[1], answer[2], i * 160 - 100, 62), 1003, "Company.Answer",
            answer[1])
    end
    GUI:WndAddTimer(window, 7, 60000, "Company.Late")
    Company.window = window
end

local function Forget(i)
    if i == 1 then
        GUI:WndClose(Company.window)
        Company.window, Company.goneAt = 0, CL:GetCurTick()
    end
    return table.remove(asking, i)
end

-- So many of a kind wait: of an older one the game itself gets rid.
function Company.Ask(kind, who, text, most)
    if asking[1] and GUI:WndFindWindow(0, asking[1].kind .. 0) == 0 then
        while table.remove(asking) do end -- they asked before the world was left
        Company.window = 0
    end
    local oldest, count = nil, 0
    for i, ask in ipairs(asking) do
        if ask.kind == kind then
            if ask.who == who then
                return
            end
            oldest, count = oldest or i, count + 1
        end
    end
    asking[#asking + 1] = { kind = kind, who = who, text = text }
    if count >= most then
        Forget(oldest)
    end
    Show()
end

local function Answer(accepts)
    local ask = Forget(1)
    if ask.kind == "AcceptP2pInvite" then
        accepts = accepts and 1 or 0
    end
    CL[ask.kind](CL, ask.who, accepts)
    Show()
end

-- Right after one has gone, a tap still means him and not who follows at his place.
function Company.Answer(_, _, _, _, answer)
    if math.abs(CL:GetCurTick() - Company.goneAt) >= 500 then -- the clock begins anew after some weeks
        Answer(answer == "Yes")
    end
end

-- Nobody is there to answer, and perhaps nobody who waits for it: traders have to stand near, and two who asked each other
-- trade already.
function Company.Late()
    if asking[1].kind == "AcceptP2pInvite" and
        (GUI:WndFindWindow(0, "ItemExchange") ~= 0 or not CL:GetPlayerPropBase(asking[1].who, 1)) then
        Forget(1)
        return Show()
    end
    Answer(false)
end

Listen(LUA_EVENT_ONTEAMINVITE, function(name)
    Company.Ask("AcceptTeamInvite", name, name .. " 邀请你加入队伍", 5)
end)
Listen(LUA_EVENT_JOINTEAM, function(name)
    Company.Ask("AcceptApplyTeam", name, name .. " 想加入你的队伍", 5)
end)
-- All were answered another way.
Listen(LUA_EVENT_ONTEAMINVITEOVER, function()
    for i = #asking, 1, -1 do
        if asking[i].kind == "AcceptTeamInvite" then
            Forget(i)
        end
    end
    Show()
end)
