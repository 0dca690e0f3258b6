#include "game/login/login_gui.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/not_built.h"
#include "game/base/timer_manager.h"
#include "game/framework/managers.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/ui_manager.h"
#include "game/login/auto_login_handle.h"
#include "game/login/boxes.h"
#include "game/login/title_music.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/error_codes.h"
#include "game/script/runtime/lua_manager.h"
#include "game/session/account_setting.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/start_setting.h"

static const bool s_known = GUIFormManager::Know<LoginGUI>();

namespace {

constexpr uint32_t kCountDown = 4000; // milliseconds
constexpr uint32_t kReturn = 13, kKeypadEnter = 271;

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
        SetControlText("AutoLoginWnd\\LoginName", status.m_NickName);
        ShowControl("AutoLoginWnd\\Text1", !status.m_NickName.empty());
    } else if (account.m_LastLoginAccoutType == LOGIN_PHONE) {
        SetControlText("AutoLoginWnd\\LoginName", account.m_PhoneNum);
        status.m_LoginUserName = status.m_UserNameStr;
    } else {
        SetControlText("AutoLoginWnd\\LoginName",
                       account.m_LastLoginAccoutType == LOGIN_WX ? account.m_WXNickName : status.m_UserNameStr);
    }
    m_IsAutoLogin = AutoLoginHandle::Instance().TokenLogin();
    status.m_UserTockenStr.clear(); // it is good for one login
    status.m_PlatformName.clear();
}

void LoginGUI::BuildPasswordForm()
{
    PlayTitleMusic();
    GameStatus::Instance().m_ShowSelectRole = false;
    OpenScript("LoginGUI");
    OnPress("Confirm", [this] { LoginIN(); });
    OnPress("Back", [this] { GoBack(); });
    for (const char* const control : {"Register", "LoginBack\\PhoneRegister", "LoginBack\\QuickRegister"})
        OnPress(control, [] { NotBuilt("registering an account"); });
    for (const char* const control : {"LoginBack\\Trial", "LoginBack\\BindPhone"})
        OnPress(control, [] { NotBuilt("binding a phone number"); });
    for (const char* const control : {"ChangePassWord", "ChangePassWordBtn", "ChangePassWordBtn\\ClickWnd"})
        OnPress(control, [] { NotBuilt("setting a new password"); });
    OnPress("Keyboard", [] { NotBuilt("the keyboard on the screen"); });
    OnPress("WeChatLogin", [] { NotBuilt("logging in through a messenger"); });
    for (const char* const control : {"LoginName", "LoginPassWord"})
        if (RDWndBase* const edit = GetChildM(control))
            edit->SetEventM(key_enter, [this](EventDataD& data) {
                data.sender->SetActiveM(false);
                LoginIN();
            });

    const GameStartSetting& start = GameStartConfigDataPool::Instance().GetGameStartSetting();
    if (auto* const remembers = Control<RDWndCheck>("SaveLoginName"))
        remembers->SetCheckM(start.m_SaveLoginName);
    if (start.m_SaveLoginName && !start.m_LoginName.empty()) {
        SetControlText("LoginName", start.m_LoginName);
        SetControlText("LoginPassWord", AutoLoginHandle::GetPwd(start.m_LoginName));
    }
    if (RDWndBase* const next = GetChildM(start.m_LoginName.empty() ? "LoginName" : "LoginPassWord"))
        next->SetActiveM(true);

    OpenScript("AutoLoginGUI2");
    OnPress("AutoLoginWnd\\GotoLogin", [this] {
        if (LuaManager::Instance().GetLuaGlobal("UsePlatformLogin", 0))
            return GoBack();
        m_AutoLoginStatus = false;
        showLogin();
    });
    showLogin();
}

void LoginGUI::showLogin()
{
    for (const char* const panel : {"AccountRegWnd", "PhoneRegWnd", "RetakePwdWnd", "ResetPwdWnd", "BindPhoneWnd"})
        ShowControl(panel, false);
    SetLoginWndVisible(true);
    SetAutoLoginWndVisible(false);
}

void LoginGUI::SetLoginWndVisible(bool visible)
{
    for (const char* const control :
         {"LoginBack", "Back", "Confirm", "Register", "LoginName", "LoginPassWord", "ChangePassWord",
          "ChangePassWordBtn", "LoginNameWnd", "LoginPassWordWnd", "HidePassword"})
        ShowControl(control, visible);
}

void LoginGUI::LoginIN()
{
    if (!Modules::Net()->IsConnected())
        return CDebug::Log("未连接上网络");
    const auto* const remembers = Control<RDWndCheck>("SaveLoginName");
    AutoLoginHandle::Instance().m_RemembersAccount = !remembers || remembers->GetCheckM();
    AutoLoginHandle::Instance().Login(ControlText("LoginName"), ControlText("LoginPassWord"));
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
    EnableControl("Confirm", status.m_UnHandleLoginReqCount < 1);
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
    SetControlText("AutoLoginWnd\\LoginName", name);
    m_AutoLoginStatus = true;
    m_AutoStartTick = TimerManager::Instance().g_curTime;
}

void LoginGUI::CountDown()
{
    const uint32_t elapsed = TimerManager::Instance().g_curTime - m_AutoStartTick;
    if (elapsed < kCountDown) {
        const uint32_t seconds = (kCountDown - elapsed) / 1000;
        SetControlText("AutoLoginWnd\\TickHint",
                       seconds ? common::FillText(LanguageText(454), {seconds}) : LanguageText(455));
        return;
    }
    m_AutoLoginStatus = false;
    SetAutoLoginWndVisible(false);
    SetLoginWndVisible(false);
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

void LoginGUI::SetLoginError(int code)
{
    if (code != protocol::ERR_ALREADYONLINE)
        return;
    AutoLoginHandle& login = AutoLoginHandle::Instance();
    GameStatus& status = GameStatus::Instance();
    if (login.m_DoAutoReLogin == ReLogin::No && status.m_OemPlatform.empty() && login.IsCanAutoRelogin()) {
        login.m_DoAutoReLogin = ReLogin::FromLogin;
        login.DoReLogin();
        ++status.m_UnHandleLoginReqCount;
        return;
    }
    CloseSceneWindows();
    Client::Instance().FSM.Transition(GameState::SelectServer);
    login.m_DoAutoReLogin = ReLogin::No;
    ShowBox(LanguageText(134));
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
