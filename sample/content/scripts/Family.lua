-- Families and campaigns: what their windows are made of besides.
Family = Family or {}
LuaGlobal.LoadFamilyChatContent = true

function Family.Open()
    CL:OnFamilyWindow()
end
function Family.OpenCampaigns()
    CL:OnOpenCampaign()
end

-- The server asks for what it needs: a name for a new family, or whom to fight.
function Family.Ask(_, _, _, _, what)
    CL:DoSubmitForm("行会", what, "")
end

-- A list in a frame, with a title above.
function Family.List(window, id, title, x, y, width, height)
    if title ~= "" then
        Make.Caption(window, id .. "Title", title, x, y - 30, width, Make.Gold)
    end
    Make.Frame(window, id .. "Frame", 1900300030, x, y, width, height)
    return Make.List(window, id, x + 8, y + 8, width - 16, height - 16)
end

-- The same with a longer text and the bar that scrolls it.
function Family.Text(window, id, bar, title, x, y, width, height)
    if title ~= "" then
        Make.Caption(window, id .. "Title", title, x, y - 30, width, Make.Gold)
    end
    Make.Frame(window, id .. "Frame", 1900300030, x, y, width, height)
    Make.Text(window, id, x + 12, y + 10, width - 44, height - 20)
    GUI:ScrollBarVCreate(window, bar, 1900100104, 1900100108, 1900100100, 1900100120, x + width - 28, y + 8, height - 16)
end

-- Which page of a list is shown.
function Family.Pager(window, x, y)
    Make.SmallButton(window, "PrevBtn", "上一页", x, y)
    Make.Label(window, "PageEdit", "", x + 100, y, 60, Make.Gold)
    Make.SmallButton(window, "NextBtn", "下一页", x + 156, y)
end

-- Ten rows, each with its buttons: the first one's id and name, its distance from the right edge.
function Family.Rows(window, id, width, buttons)
    local Step = 50
    Make.Panel(window, "", width, 636)
    Make.Close(window, "CloseBtn", width - 42)
    local list = Family.List(window, id, "", 20, 50, width - 40, 10 * Step + 16)
    GUI:ListBoxSetOffsetY(list, Step - 24)
    for row = 0, 9 do
        for _, button in ipairs(buttons) do
            Make.SmallButton(window, button[1] .. "_" .. row, button[2], width - button[3], 68 + row * Step)
        end
    end
    Family.Pager(window, 20, 582)
    return list
end

-- A page of the family's window, below its tabs.
Family.Width, Family.Height = 862, 570
function Family.Page(window)
    GUI:WndSetPosM(window, 9, 62)
    GUI:WndSetSizeM(window, Family.Width, Family.Height)
end

-- ---- Campaigns: the server's list, or only those that can be joined now, a row for each, and below the details of the
-- chosen one.

Family.States = { [0] = "快开始了", "还没开始", "正在进行", "结束了" }

-- The list comes anew whenever something begins or is joined: what the player reads beside it stays.
Listen(LUA_EVENT_CAMPAIGNLIST, function(campaigns)
    Family.campaigns = campaigns
    Family.ShowCampaigns()
    local window = GUI:WndFindWindow(0, "Campaign")
    if window ~= 0 and campaigns[1] then
        local chosen = GUI:WndGetParam(window)
        Family.ShowCampaign(0, 0, 0, 0, chosen ~= 0 and chosen or campaigns[1][1])
    end
end)

function Family.ShowCampaigns()
    local window = GUI:WndFindWindow(0, "Campaign")
    if window == 0 then
        return
    end
    local shown, onlyNow = {}, GUI:ButtonGetIsActivePageBtn(GUI:WndFindChildM(window, "BtnPageSecond"))
    for _, one in ipairs(Family.campaigns or {}) do
        if not onlyNow or one[9] == 0 or one[9] == 2 then
            table.insert(shown, one)
        end
    end
    for i = 1, 8 do
        Family.ShowRow(GUI:WndFindChildM(window, "Row" .. i), shown[i])
    end
end

-- Something is told from the beginning.
function Family.ChooseFirst(list)
    if GUI:ListBoxGetLineCount(list) > 0 then
        GUI:WndDelTimer(list, 8)
        GUI:ListBoxSetCurSel(list, 0, 0)
    end
end

function Family.ShowRow(row, one)
    GUI:WndSetVisible(row, one ~= nil)
    if not one then
        return
    end
    local function Write(name, text)
        GUI:WndSetTextM(GUI:WndFindChildM(row, name), text)
    end
    Write("Name", one[2])
    Write("Time", one[3]:sub(1, 5) .. "-" .. one[4]:sub(1, 5))
    Write("Level", one[5] .. " 级起")
    Write("Count", one[8] == 0 and "不限" or one[7] .. "/" .. one[8])
    Write("State", Family.States[one[9]] or "")
    GUI:WndRegistScriptEx(GUI:WndFindChildM(row, "More"), 1003, "Family.ShowCampaign", tostring(one[1]))
    GUI:WndRegistScriptEx(GUI:WndFindChildM(row, "Join"), 1003, "Family.JoinCampaign", tostring(one[1]))
    GUI:WndSetEnableM(GUI:WndFindChildM(row, "Join"), one[9] == 0 or one[9] == 2)
end

function Family.ShowCampaign(_, _, _, _, id)
    GUI:WndSetParam(GUI:WndFindWindow(0, "Campaign"), tonumber(id))
    CL:GetCampaignDetail(tonumber(id), "Campaign", "Family.CampaignShown")
end
function Family.CampaignShown()
end
function Family.JoinCampaign(_, _, _, _, id)
    Family.ShowCampaign(0, 0, 0, 0, id)
    CL:CampaignJoin(tonumber(id))
end

-- Some lead to where they are: there he wants to see what comes.
Listen(LUA_EVENT_ONENTERMAP, function()
    GUI:WndClose(GUI:WndFindWindow(0, "Campaign"))
    GUI:WndClose(GUI:WndFindWindow(0, "CampaignLeft"))
end)
