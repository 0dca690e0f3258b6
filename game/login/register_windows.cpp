#include "game/login/register_windows.h"

#include "common/file.h"
#include "common/json.h"
#include "game/base/debug.h"
#include "game/base/executors.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/auto_login_handle.h"
#include "game/login/bind_phone.h"
#include "game/login/login_gui.h"
#include "game/platform/sdk_delegate.h"
#include "game/platform/tracking_data.h"
#include "game/player/tools.h"
#include "game/session/game_status.h"
#include "game/util/files/path_utility.h"

#include "engine/core/clock.h"
#include "engine/gfx/surface.h"

#include <random>

static const bool s_knowsRegisterAccountWnd = GUIFormManager::Know<RegisterAccountWnd>() &&
                                              GUIFormManager::Know<RegisterPhoneWnd>() &&
                                              GUIFormManager::Know<QuickRegWnd>();

namespace {

constexpr int kNameIsTaken = 9024;

void CountOpening()
{
    TrackingDataHelper::Count(PayRegState::OPEN_REGISTER_ACCOUNT);
}

} // namespace

// ---- With a name

RegisterAccountWnd::RegisterAccountWnd(const std::string& ID)
    : AccountWindow(ID, "AccountReg", {"Password", "Password2"})
{
    if (!IsBuilt())
        return;
    OnChildUp(At("Register"), [this] { SendRegistration(); });
    LeadBack({"Back", "BackBtn", "BackToLogin", "BackToLogin\\ClickWnd"});
    for (const char* const phone : {"PhoneRegister", "GotoPhoneRegister"})
        OnChildUp(At(phone), [this] { GoTo<RegisterPhoneWnd>(); });
    HideHint("Account", "AccountHint");
    HideHint("Password", "PasswordHint");
    HideHint("Password2", "Password2Hint");
    ShowAgeLimit();
    CountOpening();
}

void RegisterAccountWnd::SendRegistration()
{
    const std::string account = AccountIn("Account"), password = ChildText(At("Password"));
    if (!Tools::CheckAccount(account) || !Tools::CheckPassword(password))
        return;
    const bool isSame = ChildText(At("Password2")) == password;
    ShowChild(At("Tip1"), !isSame);
    if (!isSame)
        return;
    m_Register.RegesterAccount(account, password, "", [=, this](const GatewayReply& reply) {
        if (reply.state != 1)
            return ShowReply(reply);
        Prompt(23);
        SDKDelegate::Instance().ReportRegisterData(reply.userId, account);
        LogIn(account, password);
    });
}

// ---- With a phone

RegisterPhoneWnd::RegisterPhoneWnd(const std::string& ID) : AccountWindow(ID, "PhoneReg", {"Password"})
{
    if (!IsBuilt())
        return;
    OnChildUp(At("Login"), [this] { SendRegistration(); });
    OnChildUp(At("SendCode"), [this] { SendCode(); });
    LeadBack({"Back", "BackBtn", "BackToLogin", "BackToLogin\\ClickWnd"});
    for (const char* const account : {"Register", "GotoAccountRegisterBtn"})
        OnChildUp(At(account), [this] { GoTo<RegisterAccountWnd>(); });
    HideHint("Phone", "PhoneHint");
    HideHint("Password", "PasswordHint");
    HideHint("VerifyCode", "VerifyCodeHint");
    ShowAgeLimit();
    CountOpening();
}

void RegisterPhoneWnd::SendCode()
{
    const std::string phone = ChildText(At("Phone"));
    if (CheckPhone(phone))
        m_Register.SendVerifyCode(phone, Register::ForRegistration, [this](const GatewayReply& reply) {
            if (reply.state != 1)
                ShowReply(reply);
        });
}

void RegisterPhoneWnd::SendRegistration()
{
    const std::string phone = ChildText(At("Phone")), password = ChildText(At("Password")),
                      code = ChildText(At("VerifyCode"));
    if (!CheckPhone(phone) || !Tools::CheckPassword(password) || !CheckCode(code))
        return;
    m_Register.RegesterAccount(phone, password, code, [=, this](const GatewayReply& reply) {
        if (reply.state != 1)
            return ShowReply(reply);
        Prompt(23);
        GUIFormManager::Instance().CloseClass<RegisterAccountWnd>();
        SDKDelegate::Instance().ReportRegisterData(reply.userId, phone);
        LogIn(phone, password);
    });
}

// ---- With one tap

QuickRegWnd::QuickRegWnd(const std::string& ID) : AccountWindow(ID, "QuickReg", {"RegisterWnd\\Password"})
{
    if (!IsBuilt())
        return;
    ShowChild(At("SuccessRegister"), false);
    ShowChild(At("RegisterWnd"), true);
    OnChildUp(At("RegisterWnd\\Login"), [this] { SendRegistration(); });
    OnChildUp(At("RegisterWnd\\AccountRegisterBtn"), [this] { DrawAccount(); });
    LeadBack({"RegisterWnd\\BackToLoginBtn", "RegisterWnd\\BackToLoginBtn\\ClickWnd", "RegisterWnd\\BackBtn"});
    HideHint("RegisterWnd\\Account", "RegisterWnd\\AccountHint");
    HideHint("RegisterWnd\\Password", "RegisterWnd\\PasswordHint");
    OnChildUp(At("SuccessRegister\\BindPhone"), [this] { GoTo<BindPhoneWnd>(); });
    OnChildUp(At("SuccessRegister\\Close"), [this] {
        const std::string account = m_Account, password = m_Password;
        CloseM();
        LogIn(account, password);
    });
    if (auto* const password = Part<RDWndEdit>(At("RegisterWnd\\Password")))
        password->SetShowPassWord(true);
    DrawAccount();
    ShowAgeLimit();
    CountOpening();
}

// "rj", the minute, and three digits by chance; the password from the system's own chance, for it is worth something.
void QuickRegWnd::DrawAccount()
{
    constexpr int64_t kFirstMinute = 1522200000;
    constexpr std::string_view kLetters = "abcdefghijkmnpqrstuvwxyz"; // none that look like digits
    std::random_device random;
    const int64_t minute = (engine::Clock::UtcMilliseconds() / 1000 - kFirstMinute) / 60;
    m_RandomAccout = fmt::format("rj{:06}{:03}", std::abs(minute) % 1000000, random() % 1000);
    SetChildText(At("RegisterWnd\\Account"), m_RandomAccout);
    SetChildText(At("RegisterWnd\\Password"),
                 fmt::format("{:04}{}{}", random() % 10000, kLetters[random() % kLetters.size()],
                             kLetters[random() % kLetters.size()]));
    ShowChild(At("RegisterWnd\\AccountHint"), false);
    ShowChild(At("RegisterWnd\\PasswordHint"), false);
}

void QuickRegWnd::SendRegistration()
{
    m_Account = AccountIn("RegisterWnd\\Account");
    m_Password = ChildText(At("RegisterWnd\\Password"));
    if (Tools::CheckAccount(m_Account) && Tools::CheckPassword(m_Password))
        m_Register.RegesterAccount(m_Account, m_Password, "", [this](const GatewayReply& reply) { OnReply(reply); });
}

void QuickRegWnd::OnReply(const GatewayReply& reply)
{
    if (reply.state == 1) {
        AutoLoginHandle::Instance().SaveUserName(m_Account);
        AutoLoginHandle::Instance().SavePassword(m_Password, m_Account);
        if (LoginGUI* const login = GUIFormManager::Instance().GetClass<LoginGUI>())
            login->ResetAccoutAndPwd();
        ShowAccount();
        SDKDelegate::Instance().ReportRegisterData(reply.userId, m_Account);
    } else if (reply.state != kNameIsTaken) {
        ShowReply(reply);
    } else if (m_Account != m_RandomAccout) {
        MessageBox::Tell(LanguageText(45));
    } else { // somebody had the same chance
        DrawAccount();
        SendRegistration();
    }
}

void QuickRegWnd::ShowAccount()
{
    constexpr int kFramesToShow = 3;
    SetChildText(At("SuccessRegister\\Account"), m_Account);
    SetChildText(At("SuccessRegister\\Password"), m_Password);
    ShowChild(At("RegisterWnd"), false);
    ShowChild(At("SuccessRegister"), true);
    m_CaptureFrame = kFramesToShow;
}

void QuickRegWnd::DrawPostM()
{
    AccountWindow::DrawPostM();
    if (m_CaptureFrame > 0 && --m_CaptureFrame == 0)
        Executors::RunOnCoroutineNoReturn(SavePicture());
}

// The file shows the password, so it stays only until the album has it.
engine::Routine QuickRegWnd::SavePicture()
{
    co_await engine::EndOfFrame();
    engine::Surface* const surface = engine::Surface::Current();
    const std::string file = PathUtility::GetResource3DPath("jvqQuickRegAccout.png");
    if (!surface || !common::ReplaceFile(file, surface->ReadPixels().EncodePng(), 0600))
        co_return;
    const bool isSaved = PlatformSDK::CallFlag("saveImageToSystemMedia", nlohmann::json::array({file}));
    std::remove(file.c_str());
    if (isSaved)
        Prompt(46);
}
