#include "game/login/bind_phone.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/auto_login_handle.h"
#include "game/login/register_windows.h"
#include "game/lua/lua_manager.h"
#include "game/player/tools.h"
#include "game/session/account_setting.h"
#include "game/session/game_status.h"
#include "game/session/start_setting.h"

static const bool s_knowsBindPhoneWnd = GUIFormManager::Know<BindPhoneWnd>() && GUIFormManager::Know<BindPhoneWnd2>();

namespace {

// A line over the game, where system messages stand.
void Say(const std::string& text)
{
    LuaManager::CallFunction("mobile_syschat_to_topwnd", text);
}

} // namespace

PhoneBinding::PhoneBinding(const std::string& ID, const char* panel, const char* button)
    : AccountWindow(ID, panel, {"Password"})
{
    if (!IsBuilt())
        return;
    OnChildUp(At("SendCode"), [this] { SendCode(); });
    OnChildUp(At(button), [this] { Bind(); });
    HideHint("Account", "AccountHint");
    HideHint("Password", "PasswordHint");
    FillInAccount();
}

void PhoneBinding::FillInAccount()
{
    const GameStartSetting& start = GameStartConfigDataPool::Instance().GetGameStartSetting();
    if (!start.m_SaveLoginName)
        return;
    FillIn("Account", "AccountHint", start.m_LoginName);
    if (RDWndBase* const password = GetChildM(At("Password"))) {
        password->SetActiveM(true);
        FillIn("Password", "PasswordHint", AutoLoginHandle::GetPwd(start.m_LoginName));
    }
    ShowAgeLimit();
}

void PhoneBinding::FillIn(std::string_view edit, std::string_view hint, const std::string& text)
{
    if (auto* const field = Part<RDWndEdit>(At(edit))) {
        field->SetTextM(text);
        field->SetCanEdit(text.empty());
    }
    ShowChild(At(hint), text.empty());
}

void PhoneBinding::SendCode()
{
    const std::string account = AccountIn("Account"), phone = ChildText(At("Phone"));
    const bool isRight = Tools::CheckAccount(account) && CheckPhone(phone);
    MarkCodeButton("SendCode", isRight);
    if (isRight)
        m_Register.SendPhoneCode(Register::ForBinding, account, phone, [this](const GatewayReply& reply) {
            if (reply.state == 1)
                return Say(LanguageText(320));
            MarkCodeButton("SendCode", false);
            ShowFailure(reply);
        });
}

void PhoneBinding::Bind()
{
    const std::string account = AccountIn("Account"), phone = ChildText(At("Phone")),
                      code = ChildText(At("VerifyCode"));
    if (!Tools::CheckAccount(account) || !CheckPhone(phone))
        return;
    const std::string password = Password(account);
    if ((GetChildM(At("Password")) && !Tools::CheckPassword(password)) || !CheckCode(code))
        return;
    m_Register.BindPhone(account, password, phone, code, [=, this](const GatewayReply& reply) {
        reply.state == 1 ? OnBound(account, password) : ShowFailure(reply);
    });
}

// ---- Before the login

BindPhoneWnd::BindPhoneWnd(const std::string& ID) : PhoneBinding(ID, "BindPhoneWnd", "Login")
{
    if (!IsBuilt())
        return;
    LeadBack({"BackToLogin", "BackToLogin\\ClickWnd", "BackBtn"});
    OnChildUp(At("QuickRegister"), [this] { GoTo<QuickRegWnd>(); });
    OnChildUp(At("Register"), [this] { GoTo<RegisterAccountWnd>(); });
}

void BindPhoneWnd::OnBound(const std::string& account, const std::string& password)
{
    Say(LanguageText(21));
    CloseM();
    LogIn(account, password);
}

void BindPhoneWnd::ShowFailure(const GatewayReply& reply) const
{
    Say(reply.message);
}

// ---- In the game

BindPhoneWnd2::BindPhoneWnd2(const std::string& ID) : PhoneBinding(ID, "BindPhoneWnd2", "Bind")
{
    if (IsBuilt())
        OnChildUp(At("BackBtn"), [this] { CloseM(); });
}

bool BindPhoneWnd2::IsWanted()
{
    const int kind = AccountSettingDataPool::Instance().GetAccountSetting().m_LastLoginAccoutType;
    return LuaManager::Instance().GetLuaGlobal("ShowBindPhoneWnd", false) &&
           GameStatus::Instance().m_OemPlatform.empty() && !GameStatus::Instance().m_IsBindPhone &&
           (kind == LOGIN_ACCOUT || kind == LOGIN_WX);
}

std::string BindPhoneWnd2::Password(const std::string& account) const
{
    return AutoLoginHandle::GetPwd(account);
}

void BindPhoneWnd2::OnBound(const std::string&, const std::string&)
{
    Say(LanguageText(321));
    CloseM();
}
