#include "game/login/server_select.h"

#include "common/digest.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/now.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/age_limit.h"
#include "game/login/auto_login_handle.h"
#include "game/login/phone_login.h"
#include "game/login/title_music.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/platform/platform_sdk.h"
#include "game/platform/sdk_delegate.h"
#include "game/platform/tracking_data.h"
#include "game/platform/web_view_box.h"
#include "game/protocol/session_messages.h"
#include "game/session/account_setting.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/session/start_setting.h"

#include "engine/core/main_thread.h"
#include "engine/core/world.h"

#include <utility>

static const bool s_knowsServerSelect = GUIFormManager::Know<ServerSelect>();

namespace {

constexpr uint32_t kCountDown = 4000, kButtonLock = 5000; // milliseconds

bool s_firstLogin = true; // of this start

} // namespace

ServerSelect::ServerSelect(const std::string& ID)
    : LoginWindow(ID), m_UsePlatformLogin(LuaManager::Instance().GetLuaGlobal("UsePlatformLogin", 0) != 0),
      m_WndStartTick(Now())
{
    PlayTitleMusic();
    if (!PlatformSDK::Instance().IsThirdPlatformLogin() || !OpenScript("ThirdServerSelect"))
        OpenScript("ServerSelect");
    if (const RDWndBase* const logo = GetChildM("LogoAinim"))
        m_SrcImageID = logo->GetImageID();
    if (const int64_t patience = GetUserData(0))
        m_AccoutCheckInTime = uint32_t(patience);
    BindButtons();
    BeginByItself();
    if (!CloudMode::CloudClient)
        GUIFormManager::Instance().ShowClass<AgeLimit>();
    s_firstLogin = false;
}

void ServerSelect::BindButtons()
{
    OnChildClick("AccountLogin", [this] { AccountLogin(); });
    OnChildClick("WeChatLogin", [this] { WeChatLogin(); });
    OnChildClick("PhoneLogin", [this] { PhoneLogin(); });
    OnChildClick("ServerButton", [this](EventDataD& data) {
        if (HasAgreed())
            DoSelectServer(int(data.sender->GetWndParam()));
    });
    // Not now: the windows go with the game, and this one is still busy with its press.
    OnChildClick("QuitGame", [] { engine::MainThread::Post([] { engine::World::The().RequestQuit(); }); });
    OnChildClick("AutoLoginWnd\\GotoLogin", [this] { ChangeAccount(); });
    if (auto* const check = Part<RDWndCheck>("PkCheck")) {
        bool& confirmed = GameStatus::Instance().m_ConfirmPK;
        check->SetCheckM(confirmed);
        check->SetEventM(check_change, [check, &confirmed](EventDataD&) { confirmed = check->GetCheckM(); });
        OnChildClick("PkCheckMsg", [check, &confirmed] { check->SetCheckM(confirmed = !check->GetCheckM()); });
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
    const bool hasAccount = PlatformSDK::Instance().IsThirdPlatformLogin(); // the app around the game logged in
    if (m_UsePlatformLogin || hasAccount)
        ShowChild("ServerButton", hasAccount);
    if (hasAccount && s_firstLogin) {
        ShowKinds(false);
        return DoSelectServer(0);
    }
    if (s_firstLogin && AccountSettingDataPool::Instance().GetAccountSetting().m_LastLoginAccoutType == LOGIN_ACCOUT) {
        ShowKinds(false);
        DoSelectServer(0);
    }
}

void ServerSelect::DoSelectServer(int index)
{
    AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    const int kind = PlatformSDK::Instance().IsThirdPlatformLogin() ? LOGIN_NOT : LOGIN_ACCOUT;
    if (account.m_LastLoginAccoutType != kind) {
        account.m_LastLoginAccoutType = kind;
        AccountSettingDataPool::Instance().SaveAccountSetting();
    }
    if (!std::exchange(m_ServerBtnPressed, true)) {
        m_ServerBtnClickTime = Now(); // of this one: who goes on tapping isn't kept waiting longer
        AutoLoginHandle::Instance().DoServerSelect(index);
    }
    ShowChild("ServerButton", false);
}

bool ServerSelect::HasAgreed() const
{
    const auto* const service = Part<RDWndCheck>("ServiceCheckBox");
    return !service || service->GetCheckM();
}

void ServerSelect::AccountLogin()
{
    if (!HasAgreed())
        return;
    GameStatus::Instance().m_IsPhoneLogin = false;
    DoSelectServer(0);
}

// ---- A messenger's account

void ServerSelect::WeChatLogin()
{
    if (!HasAgreed())
        return;
    GameStatus::Instance().m_IsPhoneLogin = false;
    if (!PlatformSDK::Instance().HasPayPlatform(PAY_PLATFORM::WECHAT))
        return MessageBox::Tell(LanguageText(96));
    const AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    if (account.m_WXToken.empty())
        return AskMessenger();
    ShowCheck(account.m_WXNickName, "");
    Wait(m_Register->SendWXToken(account.m_WXToken,
                                 [this](const GatewayReply& reply) { OnMessengerReply(reply, true); }),
         103);
}

void ServerSelect::AskMessenger()
{
    PlatformSDK::Instance().WechatAuth([window = WndRef(this)](WX_AUTH_CODE result, const std::string& code) {
        auto* const self = dynamic_cast<ServerSelect*>(window.Get());
        if (!self)
            return;
        if (result != WX_AUTH_CODE::SUCCESS) {
            GameStatus& status = GameStatus::Instance();
            status.m_UserNameStr.clear();
            status.m_UserTockenStr.clear();
            status.m_PlatformName.clear();
            return self->Give(LanguageText(101 - int(result)));
        }
        self->ShowCheck("", "");
        self->Wait(self->m_Register->SendWXAuthCode(
                       code, [self](const GatewayReply& reply) { self->OnMessengerReply(reply, false); }),
                   103);
        TrackingDataHelper::Count(PayRegState::WECHAT_AUTH_SUCCESS);
    });
}

void ServerSelect::OnMessengerReply(const GatewayReply& reply, bool wasSaved)
{
    m_textOfSilence = 0;
    if (reply.state == 0 && wasSaved) // the token has had its time
        return AskMessenger();
    if (reply.state != 1)
        return Give(reply.message);
    AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    account.m_LastLoginAccoutType = LOGIN_WX;
    account.m_WXToken = reply.wxAccessToken;
    account.m_WXNickName = reply.wxNickName;
    AccountSettingDataPool::Instance().SaveAccountSetting();
    if (!reply.userId.empty())
        SDKDelegate::Instance().ReportRegisterData(reply.userId, reply.unionId);
    const ServerList& servers = ServerList::Instance();
    AutoLoginHandle::Instance().ConnectAs(reply.unionId,
                                          fmt::format("3^{}^{}^{}^{}", servers.GetSiteValue("m_WXAPPID"),
                                                      common::Md5HexUpper(reply.wxAccessToken), reply.openId,
                                                      servers.GetSiteValue("m_AgentID")),
                                          "rj_mobile");
    GameStatus::Instance().m_LoginUserName = "rj_mobile-" + reply.unionId;
}

// ---- A phone's account

void ServerSelect::PhoneLogin()
{
    if (!HasAgreed())
        return;
    const AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    if (account.m_PhoneNum.empty())
        return OpenPhoneLogin();
    m_ChangePhoneNumFlag = true;
    m_AutoStartTick = Now();
    ShowCheck(account.m_PhoneNum, LanguageText(94));
    SetChildText("AutoLoginWnd\\GotoLogin", LanguageText(101));
}

void ServerSelect::OpenPhoneLogin()
{
    ShowKinds(true);
    ShowCheck(false);
    GUIFormManager::Instance().ShowClass<PhoneLoginWnd>();
}

void ServerSelect::SendPhoneToken()
{
    const AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    if (account.m_PhoneNum.empty() || account.m_PhoneLoginToken.empty())
        return OpenPhoneLogin();
    ShowCheck(account.m_PhoneNum, LanguageText(94));
    GameStatus::Instance().m_IsPhoneLogin = true;
    Wait(m_Register->RefreshPhoneLoginToken(account.m_PhoneNum, account.m_PhoneLoginToken,
                                            [this](const GatewayReply& reply) { OnPhoneReply(reply); }),
         102);
}

void ServerSelect::OnPhoneReply(const GatewayReply& reply)
{
    constexpr int kTokenIsOver = 9004;
    m_textOfSilence = 0;
    AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    if (reply.state == 1)
        return AutoLoginHandle::Instance().ConnectByPhone(std::string(account.m_PhoneNum), reply.phoneLoginToken);
    if (reply.state != 0 && reply.state != kTokenIsOver)
        return Give(reply.message);
    account.m_LastLoginAccoutType = LOGIN_PHONE;
    account.m_PhoneLoginToken.clear();
    AccountSettingDataPool::Instance().SaveAccountSetting();
    OpenPhoneLogin();
}

// ---- While the register service is asked

void ServerSelect::Wait(bool isSent, int textOfSilence)
{
    if (!isSent)
        return Give(LanguageText(97));
    m_textOfSilence = textOfSilence;
    m_askedAt = Now();
}

void ServerSelect::Give(const std::string& text)
{
    Offer();
    MessageBox::Tell(text);
}

void ServerSelect::ShowKinds(bool show)
{
    for (const char* const control : {"PhoneLogin", "AccountLogin", "WeChatLogin", "QQLogin", "QuitGame", "BackCover"})
        ShowChild(control, show);
}

void ServerSelect::ShowCheck(bool show)
{
    if (show && !GetChildM("AutoLoginWnd")) {
        OpenScript("AutoLoginGUI2");
        OnChildClick("AutoLoginWnd\\GotoLogin", [this] { ChangeAccount(); });
    }
    ShowChild("AutoLoginWnd", show);
}

void ServerSelect::ShowCheck(const std::string& name, const std::string& hint)
{
    ShowKinds(false);
    ShowCheck(true);
    SetChildText("AutoLoginWnd\\LoginName", name);
    SetChildText("AutoLoginWnd\\TickHint", hint);
}

void ServerSelect::ChangeAccount()
{
    if (std::exchange(m_ChangePhoneNumFlag, false))
        return OpenPhoneLogin();
    Offer();
}

void ServerSelect::Offer()
{
    GUIFormManager::Instance().CloseClass<PhoneLoginWnd>();
    m_textOfSilence = 0;
    m_Register = std::make_unique<Register>(); // its late answer would log in whom he has turned away from
    m_AutoLoginStatus = m_ChangePhoneNumFlag = false;
    m_ServerBtnClickTime = Now() - kButtonLock - 1; // the last choice has led nowhere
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
        SetChildText("AutoLoginWnd\\LoginName",
                     account.m_LastLoginAccoutType == LOGIN_PHONE ? account.m_PhoneNum : account.m_WXNickName);
    }
    if (account.m_LastLoginAccoutType == LOGIN_WX && !m_UsePlatformLogin) {
        m_AutoLoginStatus = false;
        ShowKinds(true);
        ShowCheck(false);
    }
    if (!m_AutoLoginStatus)
        return;
    const uint32_t elapsed = Now() - m_AutoStartTick;
    if (elapsed >= kCountDown) {
        m_AutoLoginStatus = false;
        return account.m_LastLoginAccoutType == LOGIN_PHONE ? SendPhoneToken() : WeChatLogin();
    }
    const uint32_t seconds = (kCountDown - elapsed) / 1000;
    SetChildText("AutoLoginWnd\\TickHint", common::FillText(LanguageText(451), {seconds}));
    SetChildText("AutoLoginWnd\\GotoLogin", "切换账号");
    ShowChild("AutoLoginWnd\\GotoLogin", seconds > 0);
}

void ServerSelect::UpDatedataM()
{
    constexpr uint32_t kPhoneCountDown = 3000;
    CountDown();
    if (m_textOfSilence && Now() - m_askedAt > m_AccoutCheckInTime)
        Give(LanguageText(m_textOfSilence));
    if (m_ChangePhoneNumFlag && Now() - m_AutoStartTick > kPhoneCountDown) {
        m_ChangePhoneNumFlag = false;
        SendPhoneToken();
    }
    if (std::exchange(GameStatus::Instance().ServerSelectAutoReconnect, false))
        DoSelectServer(0);
    StepLogo();
    if (m_ServerBtnPressed && Now() - m_ServerBtnClickTime > kButtonLock) {
        m_ServerBtnPressed = false;
        if (GameStatus::Instance().m_OemPlatform.empty() && !m_UsePlatformLogin)
            ShowChild("ServerButton", true);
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

void ServerSelect::CloseM()
{
    GWebBoxMgr::Instance().CloseWebBox();
    LoginWindow::CloseM();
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
    if (start.m_AgreeFreePK == GameStatus::Instance().m_ConfirmPK)
        return;
    start.m_AgreeFreePK = GameStatus::Instance().m_ConfirmPK;
    GameStartConfigDataPool::Instance().SaveGameStartSetting();
}
