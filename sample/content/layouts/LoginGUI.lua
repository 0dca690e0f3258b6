-- The log-in with account and password.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local x, y = width / 2 - 220, height / 2 - 110
local back = GUI:WndCreateWnd(window, "LoginBack", 0, x, y)
GUI:WndSetSizeM(back, 440, 404)
GUI:WndSetFlagsM(back, 0) -- a tap on it leaves it below the fields
Make.Frame(back, "Frame", 1900300050, 0, 0, 440, 404)
local name = GUI:ImageCreate(back, "GameName", 1969000000, 36, math.max(-172, 6 - y))
Make.Stretch(name, 400, 154)
GUI:WndSetCanRevMsg(name, false)
Make.Caption(back, "Name", "账号", 22, 32, 60)
Make.Caption(back, "Word", "密码", 22, 88, 60)

-- The fields are the window's own; their frames go with the board.
local function Field(id, top, width, isPassword)
    Make.Frame(back, id .. "Frame", 1900300030, 88, top - 8, width + 24, Make.Finger)
    local edit = GUI:EditCreate(window, id, x + 100, y + top - 8, width, Make.Finger)
    GUI:WndSetTextColorM(edit, Make.Ink)
    GUI:EditSetMaxCharNum(edit, 32)
    GUI:EditSetIsPassWord(edit, isPassword)
end
Field("LoginName", 32, 304, false)
Field("LoginPassWord", 88, 250, true)
Make.Frame(back, "KeyboardFrame", 1900300030, 368, 80, 48, 48)
local keyboard = GUI:ButtonCreate(window, "Keyboard", 0, x + 368, y + 80)
GUI:WndSetSizeM(keyboard, 48, 48)
GUI:WndSetTextM(keyboard, "键")
GUI:WndSetTextColorM(keyboard, Make.Ink)
Make.Check(window, "SaveLoginName", "记住账号", x + 92, y + 146)
Make.Quiet(window, "ChangePassWord", "忘记密码？", x + 292, y + 138)

-- One way to go on; the others stand back.
Make.Go(window, "Confirm", "登录", x + 220, y + 230)
Make.Quiet(window, "Register", "注册", x + 16, y + 286)
Make.Quiet(back, "QuickRegister", "一键注册", 156, 286)
Make.Quiet(back, "PhoneRegister", "手机注册", 296, 286)
Make.Quiet(window, "Back", "返回", x + 16, y + 342)
Make.Quiet(window, "WeChatLogin", "网页登录", x + 156, y + 342)
GUI:WndSetVisible(Make.Quiet(back, "BindPhone", "绑定手机", 296, 342), false)
