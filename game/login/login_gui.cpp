#include "game/login/login_gui.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/ui_manager.h"
#include "game/login/age_limit.h"
#include "game/login/auto_login_handle.h"
#include "game/login/bind_phone.h"
#include "game/login/leave_game.h"
#include "game/login/login_keyboard.h"
#include "game/login/register_windows.h"
#include "game/login/retake_password.h"
#include "game/login/title_music.h"
#include "game/login/wechat_page.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/platform/platform_sdk.h"
#include "game/platform/web_view_box.h"
#include "game/protocol/error_codes.h"
#include "game/session/account_setting.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/oem_server_list.h"
#include "game/session/server_list.h"
#include "game/session/start_setting.h"

static const bool s_knowsLoginGUI = GUIFormManager::Know<LoginGUI>();

namespace {

constexpr uint32_t kCountDown = 4000; // milliseconds
constexpr uint32_t kReturn = 13, kKeypadEnter = 271;
constexpr int kLongest = 32; // letters of an account or a password

// As the choice of servers does it, by itself after a moment.
void LogInThroughServers()
{
    GameStatus::Instance().m_TryReConnectGate = false;
    GameStatus::Instance().firstTimeToLaunchGame = true;
    Client::Instance().FSM.Transition(GameState::SelectServer);
}

} // namespace

LoginGUI::LoginGUI(const std::string& ID) : LoginWindow(ID)
{
    GameStatus& status = GameStatus::Instance();
    status.m_UnHandleLoginReqCount = 0;
    if (CloudMode::CloudClient) {
        AutoLoginHandle::Instance().CloudLogin();
        m_IsAutoLogin = true;
    } else if (!status.m_UserNameStr.empty() && !status.m_UserTockenStr.empty()) {
        BuildTokenForm();
    } else {
        BuildPasswordForm();
    }
}

void LoginGUI::BuildTokenForm()
{
    GameStatus& status = GameStatus::Instance();
    status.m_CurUserName = status.m_UserNameStr;
    OpenScript("AutoLoginGUI");
    const AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    if (!status.m_OemPlatform.empty()) {
        SetChildText("AutoLoginWnd\\LoginName", status.m_NickName);
        ShowChild("AutoLoginWnd\\Text1", !status.m_NickName.empty());
    } else if (account.m_LastLoginAccoutType == LOGIN_PHONE) {
        SetChildText("AutoLoginWnd\\LoginName", account.m_PhoneNum);
        status.m_LoginUserName = status.m_UserNameStr;
    } else {
        SetChildText("AutoLoginWnd\\LoginName",
                     account.m_LastLoginAccoutType == LOGIN_WX ? account.m_WXNickName : status.m_UserNameStr);
    }
    m_IsAutoLogin = AutoLoginHandle::Instance().TokenLogin();
    if (PlatformSDK::Instance().IsThirdPlatformLogin())
        return;                     // the phone hands it over each time
    status.m_UserTockenStr.clear(); // it is good for one login
    status.m_PlatformName.clear();
}

void LoginGUI::BuildPasswordForm()
{
    PlayTitleMusic();
    GameStatus::Instance().m_ShowSelectRole = false;
    OpenScript("LoginGUI");
    OnChildClick("Confirm", [this] { LoginIN(); });
    OnChildClick("Back", [this] { GoBack(); });
    OnChildClick("Register", [this] { RegisterAccount(); });
    OnChildClick("LoginBack\\PhoneRegister", [this] { Leave<RegisterPhoneWnd>(); });
    OnChildClick("LoginBack\\QuickRegister", [this] { Leave<QuickRegWnd>(); });
    for (const char* const control : {"LoginBack\\Trial", "LoginBack\\BindPhone"})
        OnChildClick(control, [this] { Leave<BindPhoneWnd>(); });
    for (const char* const control : {"ChangePassWord", "ChangePassWordBtn", "ChangePassWordBtn\\ClickWnd"})
        OnChildClick(control, [this] { Leave<RetakePasswordWnd>(); });
    OnChildClick("Keyboard", [this] { ToggleKeyboard(); });
    OnChildClick("WeChatLogin", [this] {
        HideKeyboard();
        OpenWeChatPage([] { LoginByPage(); });
    });
    for (const char* const control : {"LoginName", "LoginPassWord"})
        if (auto* const edit = Part<RDWndEdit>(control)) {
            edit->SetMaxCharNum(kLongest);
            edit->SetEventM(key_enter, [this](EventDataD& data) {
                data.sender->SetActiveM(false);
                LoginIN();
            });
        }
    ShowChild("LoginBack\\Trial", !OEMServerList::Instance().config("register").empty());

    ResetAccoutAndPwd();
    GUIFormManager::Instance().ShowClass<AgeLimit>();

    OpenScript("AutoLoginGUI2");
    OnChildClick("AutoLoginWnd\\GotoLogin", [this] {
        if (LuaManager::Instance().GetLuaGlobal("UsePlatformLogin", 0))
            return GoBack();
        m_AutoLoginStatus = false;
        showLogin();
    });
    showLogin();
}

void LoginGUI::ResetAccoutAndPwd()
{
    const GameStartSetting& start = GameStartConfigDataPool::Instance().GetGameStartSetting();
    if (auto* const remembers = Part<RDWndCheck>("SaveLoginName"))
        remembers->SetCheckM(start.m_SaveLoginName);
    if (start.m_SaveLoginName && !start.m_LoginName.empty()) {
        SetChildText("LoginName", start.m_LoginName);
        SetChildText("LoginPassWord", AutoLoginHandle::GetPwd(start.m_LoginName));
    }
    if (RDWndBase* const next = GetChildM(start.m_LoginName.empty() ? "LoginName" : "LoginPassWord"))
        next->SetActiveM(true);
    if (GetChildM("LoginBack\\BindPhone"))
        m_Register.CheckBindPhone(ChildText("LoginName"), [this](const GatewayReply& reply) {
            ShowChild("LoginBack\\BindPhone", reply.HasAnswer() && reply.state != 1);
        });
}

// ---- What stands beside the form

// In place of the form. Its window connects again when it is done.
template <class Window>
void LoginGUI::Leave()
{
    HideKeyboard();
    SetLoginWndVisible(false);
    GUIFormManager::Instance().ShowClass<Window>();
    GameStatus::Instance().m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
}

void LoginGUI::RegisterAccount()
{
    std::string page = ServerList::Instance().GetSiteValue("m_RegisterUrl");
    if (page.empty())
        return Leave<RegisterAccountWnd>();
    HideKeyboard();
    constexpr const char* kName = "注册帐号";
    GWebBoxMgr& box = GWebBoxMgr::Instance();
    if (box.GetWebBox(kName))
        return box.CloseWebBox();
    GameStatus::Instance().UrlAddSubPackageID(page);
    box.NewWebBox(kName, {0, 0}, {400, 400}, page, "&userName", {});
}

void LoginGUI::ToggleKeyboard()
{
    if (GetChildM("LoginKeyboard"))
        return HideKeyboard();
    RDWndBase *const edit = GetChildM("LoginPassWord"), *const button = GetChildM("Keyboard");
    if (!edit || !button)
        return;
    constexpr int kBeside = 35;
    auto* const keyboard = new LoginKeyboard("LoginKeyboard", *this, *edit);
    const int right = GetDeviceWidth() - keyboard->GetSizeM().cx;
    keyboard->SetPosM(std::min(button->GetPosM().x + kBeside, right), button->GetPosM().y + kBeside);
}

void LoginGUI::HideKeyboard()
{
    if (RDWndBase* const keyboard = GetChildM("LoginKeyboard"))
        keyboard->CloseM();
}

// A page has put account and token into the session.
void LoginGUI::LoginByPage()
{
    GameStatus& status = GameStatus::Instance();
    status.m_UnHandleLoginReqCount = 0;
    LoginGUI* const window = GUIFormManager::Instance().GetClass<LoginGUI>();
    if (!window || !AutoLoginHandle::Instance().TokenLogin())
        return;
    window->m_IsAutoLogin = true;
    auto* const hint = new MessageBox("LoginInHint", window, MESSAGE_DEFAULT, MESSAGE_STYLE_NULL);
    hint->SetMessageText("正在验证用户信息");
    window->m_hint = hint;
    status.autoLogin = false;
    status.m_UserNameStr.clear();
    status.m_UserTockenStr.clear();
    status.m_PlatformName.clear();
}

void LoginGUI::showLogin()
{
    for (const char* const panel : {"AccountRegWnd", "PhoneRegWnd", "RetakePwdWnd", "ResetPwdWnd", "BindPhoneWnd"})
        ShowChild(panel, false);
    SetLoginWndVisible(true);
    SetAutoLoginWndVisible(false);
}

void LoginGUI::SetLoginWndVisible(bool visible)
{
    for (const char* const control : {"LoginBack", "Back", "Confirm", "Register", "LoginName", "LoginPassWord",
                                      "ChangePassWord", "ChangePassWordBtn", "LoginNameWnd", "LoginPassWordWnd",
                                      "HidePassword", "Keyboard", "SaveLoginName", "WeChatLogin"})
        ShowChild(control, visible);
}

void LoginGUI::LoginIN()
{
    if (!Modules::Net()->IsConnected())
        return CDebug::Log("未连接上网络");
    if (GameStatus::Instance().m_UnHandleLoginReqCount > 0)
        return;
    m_IsAutoLogin = false;
    const auto* const remembers = Part<RDWndCheck>("SaveLoginName");
    AutoLoginHandle::Instance().m_RemembersAccount = !remembers || remembers->GetCheckM();
    // Keyboards put a blank behind a word that they propose, and nobody sees it.
    const std::string name(common::Trimmed(ChildText("LoginName")));
    AutoLoginHandle::Instance().Login(name, ChildText("LoginPassWord"));
}

void LoginGUI::UpDatedataM()
{
    if (CloudMode::CloudClient)
        CloseM();
    GameStatus& status = GameStatus::Instance();
    if (std::exchange(status.firstTimeToLaunchGame, false))
        BeginCountDown();
    if (m_AutoLoginStatus)
        CountDown();
    const bool isWaiting = status.m_UnHandleLoginReqCount > 0;
    EnableChild("Confirm", !isWaiting);
    if (m_hint && !isWaiting) // answered, or the line is another one
        m_hint.Get()->CloseM();
    LoginWindow::UpDatedataM();
}

void LoginGUI::BeginCountDown()
{
    const std::string& name = GameStartConfigDataPool::Instance().GetGameStartSetting().m_LoginName;
    if (AccountSettingDataPool::Instance().GetAccountSetting().m_LastLoginAccoutType != LOGIN_ACCOUT || name.empty() ||
        AutoLoginHandle::GetPwd(name).empty() || !GameStatus::Instance().autoLogin || !GetChildM("AutoLoginWnd"))
        return;
    SetLoginWndVisible(false);
    SetAutoLoginWndVisible(true);
    SetChildText("AutoLoginWnd\\LoginName", name);
    m_AutoLoginStatus = true;
    m_AutoStartTick = TimerManager::Instance().g_curTime;
}

void LoginGUI::CountDown()
{
    const uint32_t elapsed = TimerManager::Instance().g_curTime - m_AutoStartTick;
    if (elapsed < kCountDown) {
        const uint32_t seconds = (kCountDown - elapsed) / 1000;
        SetChildText("AutoLoginWnd\\TickHint",
                     seconds ? common::FillText(LanguageText(454), {seconds}) : LanguageText(455));
        return;
    }
    m_AutoLoginStatus = false;
    showLogin(); // should it fail
    LoginIN();
}

bool LoginGUI::OnKeyDownM(uint32_t key)
{
    if ((key != kReturn && key != kKeypadEnter) || UIManager::The().GetCurPopUpDialogM())
        return false;
    LoginIN();
    return true;
}

void LoginGUI::GoBack()
{
    GameStatus::Instance().m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
    Client::Instance().FSM.Transition(GameState::SelectServer);
    NetManager::CloseNetMessageBox();
}

void LoginGUI::CloseM()
{
    GWebBoxMgr::Instance().CloseWebBox();
    LoginWindow::CloseM();
}

void LoginGUI::SetLoginError(int code)
{
    if (code != protocol::ERR_ALREADYONLINE)
        return;
    AutoLoginHandle& login = AutoLoginHandle::Instance();
    GameStatus& status = GameStatus::Instance();
    if (!status.m_OemPlatform.empty()) {
        CDebug::Log("third account {0} already in game", status.m_OemPlatform);
        if (status.m_Package.find("tencent") == std::string::npos) { // the partner's own login may give another one
            LeaveGame::DoBackToServerSelect();
            return login.DoServerSelect(0);
        }
    } else if (login.m_DoAutoReLogin == ReLogin::No && login.IsCanAutoRelogin() &&
               !PlatformSDK::Instance().IsThirdPlatformLogin()) {
        if (LuaManager::Instance().GetLuaGlobal("UsePlatformLogin", 0) &&
            AccountSettingDataPool::Instance().GetAccountSetting().m_LastLoginAccoutType != LOGIN_ACCOUT)
            return LogInThroughServers();
        login.m_DoAutoReLogin = ReLogin::FromLogin;
        login.DoReLogin();
        ++status.m_UnHandleLoginReqCount;
        return;
    }
    GUIFormManager::Instance().CloseAllSenceGUI();
    Client::Instance().FSM.Transition(GameState::SelectServer);
    login.m_DoAutoReLogin = ReLogin::No;
    MessageBox::Tell(LanguageText(134));
}

void LoginGUI::LoginSucess()
{
    SetLoginWndVisible(false);
    CloseM();
}

bool LoginGUI::IsPassWordEdit(const RDWndBase* edit) const
{
    static constexpr const char* kEdits[] = {"LoginPassWord",         "AccountReg\\Password",
                                             "AccountReg\\Password2", "PhoneRegWnd\\Password",
                                             "ResetPwdWnd\\Password", "ResetPwdWnd\\Password2"};
    return edit && std::ranges::any_of(kEdits, [&](const char* path) { return GetChildM(path) == edit; });
}
