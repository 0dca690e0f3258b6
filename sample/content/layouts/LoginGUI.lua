-- The log-in with account and password.
local window = LuaGlobal.AttachPartent
local width, height = Make.Backdrop(window)
local x, y = width / 2 - 210, height / 2 - 150

local back = GUI:WndCreateWnd(window, "LoginBack", 0, x, y)
GUI:WndSetSizeM(back, 420, 330)
Make.Frame(back, "Frame", 1900300000, 0, 0, 420, 330)
Make.Caption(back, "Name", "账号", 28, 44, 60)
Make.Caption(back, "Word", "密码", 28, 104, 60)
Make.Button(back, "PhoneRegister", "手机注册", 20, 268)
Make.Button(back, "QuickRegister", "一键注册", 150, 268)
Make.Button(back, "BindPhone", "绑定手机", 280, 268)
GUI:WndSetVisible(GUI:WndFindChildM(back, "BindPhone"), false)

-- The fields are the window's own; their frames go with the board.
local function Field(id, top, width, isPassword)
    Make.Frame(back, id .. "Frame", 1900300030, 98, top - 8, width + 24, 46)
    local edit = GUI:EditCreate(window, id, x + 110, y + top, width, 30)
    GUI:WndSetTextColorM(edit, Make.Ink)
    GUI:EditSetMaxCharNum(edit, 32)
    GUI:EditSetIsPassWord(edit, isPassword)
end
Field("LoginName", 44, 260, false)
Field("LoginPassWord", 104, 220, true)
local function Small(id, text, left, top, width)
    Make.Frame(back, id .. "Frame", 1900300030, left, top, width, 40)
    local button = GUI:ButtonCreate(window, id, 0, x + left, y + top)
    GUI:WndSetSizeM(button, width, 40)
    GUI:WndSetTextM(button, text)
    GUI:WndSetTextColorM(button, Make.Ink)
end
Small("Keyboard", "键", 346, 100, 40)
GUI:CheckBoxCreate(window, "SaveLoginName", 1900112013, "记住账号", x + 100, y + 156)
Small("ChangePassWord", "忘记密码？", 260, 154, 110)
Make.Button(window, "Back", "返回", x + 20, y + 208)
Make.Button(window, "Register", "注册", x + 150, y + 208)
Make.Button(window, "Confirm", "登录", x + 280, y + 208)
Make.Button(window, "WeChatLogin", "网页登录", x + 150, y + 344)
