#include "game/login/retake_password.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/player/tools.h"
#include "game/session/start_setting.h"

static const bool s_known = GUIFormManager::Know<RetakePasswordWnd>();

namespace {

constexpr int kNoPhone = 9006;

// Layouts may have one page or two.
constexpr const char *kCodePage = "SendCodeWnd\\", *kResetPage = "ResetPwdWnd\\";

} // namespace

RetakePasswordWnd::RetakePasswordWnd(const std::string& ID)
    : AccountWindow(ID, "RetakePwdWnd", {"ResetPwdWnd\\Password", "ResetPwdWnd\\Password2", "SendCodeWnd\\Password"})
{
    if (!IsBuilt())
        return;
    OnPress("SendCodeWnd\\SendCode", [this] { SendCode(); });
    OnPress("SendCodeWnd\\Next", [this] { CheckFirstPage(); });
    for (const char* const confirm : {"SendCodeWnd\\login", "ResetPwdWnd\\Login"})
        OnPress(confirm, [this] { Confirm(); });
    for (const char* const page : {"", kCodePage, kResetPage})
        for (const char* const back : {"Back", "BackBtn", "BackBtn\\ClickWnd"})
            OnPress(std::string(page) + back, [this] { BackToLogin(); });
    HideHint("SendCodeWnd\\Account", "SendCodeWnd\\AccountHint");
    HideHint("SendCodeWnd\\VerifyCode", "SendCodeWnd\\VerifyCodeHint");
    for (const char* const edit : {"SendCodeWnd\\Password", "ResetPwdWnd\\Password"})
        OnPress(edit, [this] {
            Show("SendCodeWnd\\PasswordHint", false);
            Show("ResetPwdWnd\\NewPwHint", false);
        });
    HideHint("ResetPwdWnd\\Password2", "ResetPwdWnd\\ConfirmPWHint");

    const GameStartSetting& start = GameStartConfigDataPool::Instance().GetGameStartSetting();
    if (start.m_SaveLoginName) {
        SetText("SendCodeWnd\\Account", start.m_LoginName);
        Show("SendCodeWnd\\AccountHint", start.m_LoginName.empty());
    }
}

void RetakePasswordWnd::SendCode()
{
    const std::string account = Text("SendCodeWnd\\Account");
    const bool isRight = Tools::CheckAccount(account);
    MarkCodeButton("SendCodeWnd\\SendCode", isRight);
    if (isRight)
        m_Register.SendPhoneCode(Register::ForPassword, account, "", [this](const GatewayReply& reply) {
            if (reply.state == 1)
                return Prompt(40);
            if (reply.state == kNoPhone)
                Show("Tip", true);
            ShowReply(reply);
        });
}

// The script turns the page.
void RetakePasswordWnd::CheckFirstPage()
{
    if (Tools::CheckAccount(Text("SendCodeWnd\\Account")))
        CheckCode(Text("SendCodeWnd\\VerifyCode"));
}

void RetakePasswordWnd::Confirm()
{
    std::string password;
    if (GetChildM(At("ResetPwdWnd"))) {
        password = Text("ResetPwdWnd\\Password");
        if (!Tools::CheckPassword(password))
            return;
        if (Text("ResetPwdWnd\\Password2") != password)
            return MessageBox::Tell(LanguageText(42));
    }
    const std::string account = Text("SendCodeWnd\\Account"), code = Text("SendCodeWnd\\VerifyCode");
    if (GetChildM(At("SendCodeWnd"))) {
        if (!Tools::CheckAccount(account))
            return;
        if (GetChildM(At("SendCodeWnd\\Password")))
            password = Text("SendCodeWnd\\Password");
        if (!Tools::CheckPassword(password) || !CheckCode(code))
            return;
    }
    m_Register.ResetPassword(account, password, code, [=, this](const GatewayReply& reply) {
        if (reply.state != 1)
            return ShowReply(reply);
        Prompt(41);
        CloseM();
        LogIn(account, password);
    });
}
