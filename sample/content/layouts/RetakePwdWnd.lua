-- A new password: first the account and its code, then the password twice.
local panel = Make.Form(LuaGlobal.AttachPartent, "RetakePwdWnd", "找回密码", 440, 270)
local first = GUI:WndCreateWnd(panel, "SendCodeWnd", 0, 0, 0)
GUI:WndSetSizeM(first, 440, 270)
Make.Entry(first, "Account", "账号", "忘记密码的账号", 50)
Make.Entry(first, "VerifyCode", "验证码", "5 位数字", 110, 110, 5)
Make.CodeButton(first, 290, 110)
Make.Button(first, "BackBtn", "返回", 60, 202)
Make.Button(first, "Next", "下一步", 260, 202)
Make.OnEnter(first, "Next")

local second = GUI:WndCreateWnd(panel, "ResetPwdWnd", 0, 0, 0)
GUI:WndSetSizeM(second, 440, 270)
GUI:WndSetVisible(second, false)
Make.Entry(second, "Password", "新密码", "", 50, 240, 16, true)
Make.Entry(second, "Password2", "再输一次", "", 110, 240, 16, true)
Make.Caption(second, "NewPwHint", "6 到 16 个字母或数字", 140, 50, 240, GUI:MakeARGB(255, 128, 134, 160))
Make.Caption(second, "ConfirmPWHint", "与上面相同", 140, 110, 240, GUI:MakeARGB(255, 128, 134, 160))
Make.Button(second, "BackBtn", "返回", 60, 202)
Make.Button(second, "Login", "重设并登录", 260, 202)
Make.OnEnter(second, "Login")
Make.Caption(panel, "Tip", "这个账号没有绑定手机", 120, 160, 240, Make.Warm)
GUI:WndSetVisible(GUI:WndFindChildM(panel, "Tip"), false)

function RetakePasswordNext(button, _, x, y)
    local page = GUI:WndGetParentM(button)
    if GUI:WndPtInWindowM(button, x, y) and #GUI:EditGetTextM(GUI:WndFindChildM(page, "VerifyCode")) == 5 then
        GUI:WndSetVisible(page, false)
        GUI:WndSetVisible(GUI:WndFindChildM(GUI:WndGetParentM(page), "ResetPwdWnd"), true)
    end
end
GUI:WndRegistScript(GUI:WndFindChildM(first, "Next"), 1002, "RetakePasswordNext")
