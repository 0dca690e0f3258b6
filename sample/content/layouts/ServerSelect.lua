-- The first window: the world's name over its evening, one way to go on, and others beneath.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local name = GUI:ImageCreate(window, "GameName", 1969000000, width / 2 - 244, height * 0.08)
Make.Stretch(name, 520, 200)
GUI:WndSetCanRevMsg(name, false)

local y = height * 0.8
Make.Go(window, "AccountLogin", "进入", width / 2, y)
Make.Quiet(window, "PhoneLogin", "手机登录", width / 2 - 140, y + 52)
Make.Quiet(window, "WeChatLogin", "微信登录", width / 2 + 12, y + 52)
Make.Quiet(window, "QuitGame", "离开", width - 152, height - 64)

-- Which server: where there are several, a tap on the name shows them all, and one of them is the way in.
local servers = CL:GetTestServerNameList(window) > 0 and LuaRet or { "没有服务器" }
Make.Frame(window, "Sign", 1900300060, width / 2 - 100, y - 92, 200, 44)
Make.Words(window, "ServerName", servers[1], width / 2 - 100, y - 85, 200, 30, 20, Make.Warm)
if #servers > 1 then
    GUI:WndSetTextM(GUI:WndFindChildM(window, "ServerName"), servers[1] .. "  ▼")
    local sign = GUI:ButtonCreate(window, "Servers", 0, width / 2 - 108, y - 100)
    GUI:WndSetSizeM(sign, 216, 60)
    GUI:WndRegistScript(sign, 1003, "ServerSelect_ShowServers")
end

function ServerSelect_ShowServers(sign)
    local window = GUI:WndGetParentM(sign)
    local open = GUI:WndFindChildM(window, "ServerList")
    if open ~= 0 then
        return GUI:WndClose(open)
    end
    local step = 172 -- for names of six characters
    local columns = math.min(#servers, math.max(3, math.ceil(#servers / 6)))
    local rows = math.ceil(#servers / columns)
    local list = GUI:WndCreateWnd(window, "ServerList", 0, (width - columns * step) / 2 - 12, y - 116 - rows * Make.Row - 24)
    GUI:WndSetSizeM(list, columns * step + 24, rows * Make.Row + 24)
    Make.Frame(list, "Frame", 1900300050, 0, 0, columns * step + 24, rows * Make.Row + 24)
    for i, name in ipairs(servers) do
        local button = Make.Button(list, "Server" .. i, name, 38 + (i - 1) % columns * step,
            25 + math.floor((i - 1) / columns) * Make.Row)
        GUI:ButtonSetScale(button, 13000, 10000)
        Make.Touchable(button, step, 64)
        GUI:WndRegistScriptEx(button, 1003, "ServerSelect_Enter", tostring(i))
    end
end

function ServerSelect_Enter(button, _, _, _, server)
    local list = GUI:WndGetParentM(button)
    local window = GUI:WndGetParentM(list)
    GUI:WndClose(list)
    CL:DoSelectServer(window, tonumber(server))
end
