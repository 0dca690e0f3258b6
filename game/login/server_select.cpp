#include "game/login/server_select.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/not_built.h"
#include "game/base/timer_manager.h"
#include "game/framework/managers.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/auto_login_handle.h"
#include "game/login/boxes.h"
#include "game/login/title_music.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/session_messages.h"
#include "game/script/runtime/lua_manager.h"
#include "game/session/account_setting.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/start_setting.h"

#include "engine/core/world.h"

#include <utility>

static const bool s_known = GUIFormManager::Know<ServerSelect>();

namespace {

constexpr uint32_t kCountDown = 4000, kButtonLock = 5000; // milliseconds

bool s_firstLogin = true; // of this start

uint32_t Now()
{
    return TimerManager::Instance().g_curTime;
}

} // namespace

ServerSelect::ServerSelect(const std::string& ID)
    : LoginWindow(ID), m_UsePlatformLogin(LuaManager::Instance().GetLuaGlobal("UsePlatformLogin", 0) != 0),
      m_WndStartTick(Now())
{
    PlayTitleMusic();
    OpenScript("ServerSelect");
    if (const RDWndBase* const logo = GetChildM("LogoAinim"))
        m_SrcImageID = logo->GetImageID();
    BindButtons();
    BeginByItself();
    s_firstLogin = false;
}

void ServerSelect::BindButtons()
{
    OnPress("AccountLogin", [this] { AccountLogin(); });
    OnPress("WeChatLogin", [this] { WeChatLogin(); });
    OnPress("PhoneLogin", [this] { PhoneLogin(); });
    if (RDWndBase* const start = GetChildM("ServerButton"))
        start->SetOnLButtonClick([this](EventDataD& data) {
            if (HasAgreed())
                DoSelectServer(int(data.sender->GetWndParam()));
        });
    OnPress("QuitGame", [] { engine::World::The().RequestQuit(); });
    OnPress("AutoLoginWnd\\GotoLogin", [this] { ChangeAccount(); });
    if (auto* const check = Control<RDWndCheck>("PkCheck")) {
        bool& confirmed = GameStatus::Instance().m_ConfirmPK;
        check->SetCheckM(confirmed);
        check->SetEventM(check_change, [check, &confirmed](EventDataD&) { confirmed = check->GetCheckM(); });
        OnPress("PkCheckMsg", [check, &confirmed] { check->SetCheckM(confirmed = !check->GetCheckM()); });
    }
}

// Whoever has an account already isn't asked again at the start.
void ServerSelect::BeginByItself()
{
    GameStatus& status = GameStatus::Instance();
    if (CloudMode::CloudClient) {
        status.m_ConfirmPK = true;
        return DoSelectServer(0);
    }
    ShowCheck(false);
    ShowKinds(true);
    if (!status.m_OemPlatform.empty()) {
        if (s_firstLogin && status.m_Package.find("tencent") != std::string::npos) {
            ShowKinds(false);
            DoSelectServer(0);
        }
        return;
    }
    if (m_UsePlatformLogin)
        ShowControl("ServerButton", false);
    if (s_firstLogin && AccountSettingDataPool::Instance().GetAccountSetting().m_LastLoginAccoutType == LOGIN_ACCOUT) {
        ShowKinds(false);
        DoSelectServer(0);
    }
}

void ServerSelect::DoSelectServer(int index)
{
    AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    if (account.m_LastLoginAccoutType != LOGIN_ACCOUT) {
        account.m_LastLoginAccoutType = LOGIN_ACCOUT;
        AccountSettingDataPool::Instance().SaveAccountSetting();
    }
    if (!m_ServerBtnPressed)
        AutoLoginHandle::Instance().DoServerSelect(index);
    m_ServerBtnPressed = true;
    m_ServerBtnClickTime = Now();
    ShowControl("ServerButton", false);
}

bool ServerSelect::HasAgreed() const
{
    const auto* const service = Control<RDWndCheck>("ServiceCheckBox");
    return !service || service->GetCheckM();
}

void ServerSelect::AccountLogin()
{
    if (!HasAgreed())
        return;
    GameStatus::Instance().m_IsPhoneLogin = false;
    DoSelectServer(0);
}

void ServerSelect::WeChatLogin()
{
    if (HasAgreed())
        NotBuilt("logging in through a messenger");
}

void ServerSelect::PhoneLogin()
{
    if (HasAgreed())
        NotBuilt("logging in with a phone number");
}

void ServerSelect::ShowKinds(bool show)
{
    for (const char* const control : {"PhoneLogin", "AccountLogin", "WeChatLogin", "QQLogin", "QuitGame", "BackCover"})
        ShowControl(control, show);
}

void ServerSelect::ShowCheck(bool show)
{
    if (show && !GetChildM("AutoLoginWnd")) {
        OpenScript("AutoLoginGUI2");
        OnPress("AutoLoginWnd\\GotoLogin", [this] { ChangeAccount(); });
    }
    ShowControl("AutoLoginWnd", show);
}

void ServerSelect::ChangeAccount()
{
    m_AutoLoginStatus = false;
    ShowKinds(true);
    ShowCheck(false);
}

// Accounts of a phone or a messenger log in from here.
void ServerSelect::CountDown()
{
    const AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    if (account.m_LastLoginAccoutType <= LOGIN_ACCOUT)
        return;
    GameStatus& status = GameStatus::Instance();
    if (std::exchange(status.firstTimeToLaunchGame, false)) {
        ShowKinds(false);
        m_AutoLoginStatus = true;
        m_AutoStartTick = Now();
        ShowCheck(true);
        SetControlText("AutoLoginWnd\\LoginName",
                       account.m_LastLoginAccoutType == LOGIN_PHONE ? account.m_PhoneNum : account.m_WXNickName);
    }
    if (account.m_LastLoginAccoutType == LOGIN_WX && !m_UsePlatformLogin)
        ChangeAccount();
    if (!m_AutoLoginStatus)
        return;
    const uint32_t elapsed = Now() - m_AutoStartTick;
    if (elapsed >= kCountDown) {
        m_AutoLoginStatus = false;
        return account.m_LastLoginAccoutType == LOGIN_PHONE ? PhoneLogin() : WeChatLogin();
    }
    const uint32_t seconds = (kCountDown - elapsed) / 1000;
    SetControlText("AutoLoginWnd\\TickHint", common::FillText(LanguageText(451), {seconds}));
    SetControlText("AutoLoginWnd\\GotoLogin", "切换账号");
    ShowControl("AutoLoginWnd\\GotoLogin", seconds > 0);
}

void ServerSelect::UpDatedataM()
{
    CountDown();
    if (std::exchange(GameStatus::Instance().ServerSelectAutoReconnect, false))
        DoSelectServer(0);
    StepLogo();
    if (m_ServerBtnPressed && Now() - m_ServerBtnClickTime > kButtonLock) {
        m_ServerBtnPressed = false;
        if (GameStatus::Instance().m_OemPlatform.empty() && !m_UsePlatformLogin)
            ShowControl("ServerButton", true);
        ShowKinds(!m_AutoLoginStatus);
    }
    LoginWindow::UpDatedataM();
}

void ServerSelect::StepLogo()
{
    RDWndBase* const logo = GetChildM("LogoAinim");
    if (!logo || m_WndStartCount >= logo->GetUserData(0) || int64_t(Now() - m_WndStartTick) <= logo->GetUserData(1))
        return;
    m_WndStartTick = Now();
    logo->SetImageID(m_SrcImageID + ++m_WndStartCount);
}

void ServerSelect::DoQuite()
{
    Managers::Net()->CloudLog("ServerSelect:DoQuite");
    if (!GameStatus::Instance().m_IsSendExitGame)
        return;
    protocol::ExitGSReq request;
    request.exittype = protocol::E_EXIT_EXITGS;
    Modules::Net()->Send(request);
}

void ServerSelect::SaveConfirmPKSetting()
{
    GameStartSetting& start = GameStartConfigDataPool::Instance().GetGameStartSetting();
    if (std::exchange(start.m_AgreeFreePK, GameStatus::Instance().m_ConfirmPK) != start.m_AgreeFreePK)
        GameStartConfigDataPool::Instance().SaveGameStartSetting();
}
