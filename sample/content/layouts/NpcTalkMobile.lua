-- Who talks, in servers' other style: one frame for all texts.
local window = LuaGlobal.AttachPartent
local width, height = 760, 330
GUI:WndSetIsESCClose(window, true)
UI:Lua_GetScreenSize()
GUI:WndSetPosM(window, (LuaRet[1] - width) / 2, (LuaRet[2] - height) / 2)
local function Room(parent, id)
    local room = GUI:WndCreateWnd(parent, id, 0, 0, 0)
    GUI:WndSetSizeM(room, width, height)
    return room
end
local ground = Room(Room(window, "TouchBg"), "BkImg")
Make.Frame(ground, "Frame", 1900300000, 0, 0, width, height)
GUI:WndSetCanRevMsg(GUI:ImageCreate(ground, "Plaque", 1900300010, (width - 300) / 2, -32), false)
Make.Words(ground, "NpcNameEdit", "", (width - 300) / 2, -19, 300, 30, 22, Make.Gold)
GUI:RichEditSetOffSet(Make.Text(ground, "NpcTalkContent", 44, 30, width - 100, height - 60), 18)
Make.Close(ground, "Close", width - 42)
