-- The second script: what always runs.

-- A window that is touched comes to the front, and those that allow it can be moved.
LuaGlobal.SupportWindowMove = true

-- Texts are as wide as their letters really are.
LuaGlobal.CorrectFontWidth = true

-- A cell whose picture is still on its way stays empty for that moment.
LuaGlobal.ItemCtrlIsShowQuestionMark = false

-- What is chosen in a tree stays lit: a finger points at nothing once it is up.
LuaGlobal.TreeFillRect = true

-- The chat has every channel, names them in its lines, and knows faces.
LuaGlobal.ChatWindowShowAllSvrChannel = true
LuaGlobal.ChatWindowShowCampChannel = true
LuaGlobal.ChatContentShowChannelName = true
LuaGlobal.CHANNEL_Guild_NAME = "家族"
CL:SetEnableUseChatFace(true)

function ChangeChatStyle()
    LuaGlobal.ChatHasBubbles = not LuaGlobal.ChatHasBubbles
    CL:SetChatWindowNewStyle(LuaGlobal.ChatHasBubbles)
end

-- Put away, it leaves its newest lines.
function ShowChat(on)
    GUI:WndSetVisible(GUI:WndFindWindow(0, "GameMainInterface,ChatWindow"), on)
    GUI:WndSetVisible(GUI:WndFindWindow(0, "GameMainInterface,ChatWindowEXHide"), not on)
    Hud.Cover(on)
end
function HideChat()
    ShowChat(false)
end

-- A link shows its item, whoever has it. The cell that the tip belongs to is never seen.
Listen(LUA_EVENT_UILINK, function(word, item, owner, kind)
    if word ~= "SHOWITEMSTATUS" then
        return
    end
    local cell = GUI:WndFindWindow(0, "LinkedItem")
    if cell == 0 then
        cell = GUI:ItemCtrlCreate(0, "LinkedItem", 0, -80, -80, 1, 1)
    end
    UI:Lua_RDItemCtrlShowTipUIByItemID(cell, item, owner, kind)
end)

-- After a cut line the server tells everything anew.
LuaGlobal.RefreshData = true

-- Announcements with a title unroll beside the chat.
LuaGlobal.IsEnableAnnouncementShow = true

-- Once a second. The desktop gets a button for each window that scripts build as soon as it is there.
local Openers = { { "OpenForge", "锻炉", "SampleForge" }, { "OpenTalk", "夜话", "SampleTalk" },
    { "OpenToys", "工台", "SampleToys" } }
function EverySecond()
    if GUI:WndFindWindow(0, "OpenBag") ~= 0 and GUI:WndFindWindow(0, "OpenForge") == 0 then
        for _, opener in ipairs(Openers) do
            local button = GUI:ButtonCreate(0, opener[1], 1900340224, 0, 0)
            GUI:WndSetTextM(button, opener[2])
            GUI:WndRegistScriptEx(button, 1003, "OpenSample", opener[3])
        end
        PlaceOpeners()
    end
end
UI:Lua_AddDelayTask("EverySecond()", 1000, 0)

function OpenSample(_, _, _, _, name)
    UI:Lua_GenForm(name)
end

-- Above the screen's lower edge, wherever that is.
function PlaceOpeners()
    UI:Lua_GetScreenHeight()
    local height = LuaRet
    for i, opener in ipairs(Openers) do
        GUI:WndSetPosM(GUI:WndFindWindow(0, opener[1]), 24 + i * 136, height - 60)
    end
end
Listen(LUA_EVENT_UPDATASCREENSIZE, function()
    PlaceOpeners()
    if SampleForge then
        SampleForge.Centre()
    end
end)

-- A window that a script has built tells the game, and the game tells the scripts.
Listen(LUA_EVENT_WNDLOADLAYOUT, function(name)
    print(name .. " is open")
end)
