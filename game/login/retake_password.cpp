#include "game/login/retake_password.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/player/tools.h"
#include "game/session/start_setting.h"

static const bool s_knowsRetakePasswordWnd = GUIFormManager::Know<RetakePasswordWnd>();

namespace {

constexpr int kNoPhone = 9006;

} // namespace

RetakePasswordWnd::RetakePasswordWnd(const std::string& ID)
    : AccountWindow(ID, "RetakePwdWnd", {"ResetPwdWnd\\Password", "ResetPwdWnd\\Password2", "SendCodeWnd\\Password"})
{
    if (!IsBuilt())
        return;
    OnChildUp(At("SendCodeWnd\\SendCode"), [this] { SendCode(); });
    OnChildUp(At("SendCodeWnd\\Next"), [this] { CheckFirstPage(); });
    for (const char* const confirm : {"SendCodeWnd\\login", "ResetPwdWnd\\Login"})
        OnChildUp(At(confirm), [this] { Confirm(); });
    // Layouts may have one page or two.
    LeadBack({"Back", "BackBtn", "BackBtn\\ClickWnd", "SendCodeWnd\\Back", "SendCodeWnd\\BackBtn",
              "SendCodeWnd\\BackBtn\\ClickWnd", "ResetPwdWnd\\Back", "ResetPwdWnd\\BackBtn",
              "ResetPwdWnd\\BackBtn\\ClickWnd"});
    HideHint("SendCodeWnd\\Account", "SendCodeWnd\\AccountHint");
    HideHint("SendCodeWnd\\VerifyCode", "SendCodeWnd\\VerifyCodeHint");
    for (const char* const edit : {"SendCodeWnd\\Password", "ResetPwdWnd\\Password"})
        OnChildUp(At(edit), [this] {
            ShowChild(At("SendCodeWnd\\PasswordHint"), false);
            ShowChild(At("ResetPwdWnd\\NewPwHint"), false);
        });
    HideHint("ResetPwdWnd\\Password2", "ResetPwdWnd\\ConfirmPWHint");

    const GameStartSetting& start = GameStartConfigDataPool::Instance().GetGameStartSetting();
    if (start.m_SaveLoginName) {
        SetChildText(At("SendCodeWnd\\Account"), start.m_LoginName);
        ShowChild(At("SendCodeWnd\\AccountHint"), start.m_LoginName.empty());
    }
}

void RetakePasswordWnd::SendCode()
{
    const std::string account = AccountIn("SendCodeWnd\\Account");
    const bool isRight = Tools::CheckAccount(account);
    MarkCodeButton("SendCodeWnd\\SendCode", isRight);
    if (isRight)
        m_Register.SendPhoneCode(Register::ForPassword, account, "", [this](const GatewayReply& reply) {
            if (reply.state == 1)
                return Prompt(40);
            MarkCodeButton("SendCodeWnd\\SendCode", false);
            if (reply.state == kNoPhone)
                ShowChild(At("Tip"), true);
            ShowReply(reply);
        });
}

// The script turns the page.
void RetakePasswordWnd::CheckFirstPage()
{
    if (Tools::CheckAccount(AccountIn("SendCodeWnd\\Account")))
        CheckCode(ChildText(At("SendCodeWnd\\VerifyCode")));
}

void RetakePasswordWnd::Confirm()
{
    std::string password;
    if (GetChildM(At("ResetPwdWnd"))) {
        password = ChildText(At("ResetPwdWnd\\Password"));
        if (!Tools::CheckPassword(password))
            return;
        if (ChildText(At("ResetPwdWnd\\Password2")) != password)
            return MessageBox::Tell(LanguageText(42));
    }
    const std::string account = AccountIn("SendCodeWnd\\Account"), code = ChildText(At("SendCodeWnd\\VerifyCode"));
    if (GetChildM(At("SendCodeWnd"))) {
        if (!Tools::CheckAccount(account))
            return;
        if (GetChildM(At("SendCodeWnd\\Password")))
            password = ChildText(At("SendCodeWnd\\Password"));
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
