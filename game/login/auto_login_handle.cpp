#include "game/login/auto_login_handle.h"

#include "common/json.h"
#include "common/letter_case.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/framework/managers.h"
#include "game/framework/timers.h"
#include "game/gui/controls/message_box.h"
#include "game/net/net_manager.h"
#include "game/net/net_module.h"
#include "game/platform/sdk_delegate.h"
#include "game/protocol/login_digest.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/session_messages.h"
#include "game/session/account_setting.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_data_manager.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"
#include "game/session/start_setting.h"
#include "game/util/files/crypto.h"

#include "engine/core/device.h"
#include "engine/core/preferences.h"

#include <algorithm>

namespace {

std::vector<uint8_t> Bytes(std::string_view text)
{
    return {text.begin(), text.end()};
}

std::string_view Text(const std::vector<uint8_t>& bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

template <class Request>
void Send(Request request)
{
    protocol::SetCounts(request);
    Modules::Net()->Send(request);
}

std::string PasswordKey(const std::string& account)
{
    return "password:" + account;
}

// On the way back into the world there is no window that would wait for the answer. A dead line is cut before this, and
// has a way on of its own: here a server is slow or silent.
void WatchReturn()
{
    constexpr const char* kReturn = "RETURN_TO_WORLD";
    constexpr int kPatience = 30000; // milliseconds
    const auto isInGame = [] { return Client::Instance().FSM.CurrentStateID() == GlobalAction::InGame; };
    Modules::Timer()->DelTimer(kReturn);
    if (!isInGame())
        return;
    Modules::Timer()->AddTimer(
        kReturn,
        [isInGame](const std::string&) {
            GameStatus& status = GameStatus::Instance();
            const bool isWaiting =
                status.m_WaitEnterGame || ReLogin::m_DOJumpServer || ReLogin::m_DoAutoReLogin == ReLogin::InGame;
            if (!isWaiting || !isInGame() || !Modules::Net()->IsConnected())
                return;
            Managers::Net()->Disconnect();
            NetManager::ShowNotice(NetManager::Notice::Retry);
        },
        kPatience, TimerEventType::Once);
}

} // namespace

std::string DeviceId()
{
    return engine::Host::Call("getUUID");
}

void AutoLoginHandle::Login(const std::string& account, const std::string& password)
{
    GameStatus& status = GameStatus::Instance();
    if (status.m_UnHandleLoginReqCount > 0)
        return;
    if (account.empty() || password.empty())
        return MessageBox::Tell(LanguageText(account.empty() ? 74 : 73));
    status.SendClientAdditionalInfo();
    m_UserName = account;
    m_PassWord = password;
    const std::string name = common::SmallLetters(account);
    if (status.m_PlatformName.empty()) {
        CDebug::Log("正常登录");
        status.m_LoginMD5Buff = Bytes(protocol::InnerLoginDigest(account, password));
        SendDigest(name);
    } else {
        CDebug::Log("第三方登录");
        CDebug::Log("user name = {0}, platform = {1}", name, status.m_PlatformName);
        protocol::LoginReq3rd request;
        request.user_name = name;
        request.token = Bytes(password);
        request.platform = status.m_PlatformName;
        request.hwid = DeviceId();
        Send(std::move(request));
    }
    ++status.m_UnHandleLoginReqCount;
    status.m_CurUserName = name;
}

// Under the key of this connection, so that it is never the same twice.
void AutoLoginHandle::SendDigest(const std::string& account)
{
    protocol::LoginReq request;
    request.UserName = account;
    request.password = Bytes(
        protocol::LoginDigest(Text(GameStatus::Instance().m_LoginMD5Buff), Text(GameDataManager::Instance().RandKey)));
    request.hwid = DeviceId();
    Send(std::move(request));
}

bool AutoLoginHandle::TokenLogin()
{
    GameStatus& status = GameStatus::Instance();
    if (status.m_UserNameStr.empty() || status.m_UserTockenStr.empty())
        return false;
    status.SendClientAdditionalInfo();
    CDebug::Log("user name = {0}, platform = {1}", status.m_UserNameStr, status.m_PlatformName);
    protocol::LoginReq3rd request;
    request.user_name = status.m_UserNameStr;
    request.token = Bytes(status.m_UserTockenStr);
    request.platform = status.m_PlatformName;
    request.hwid = DeviceId();
    Send(request);
    m_tokenLogin = std::move(request);
    m_UserName.clear();
    ++status.m_UnHandleLoginReqCount;
    return true;
}

std::string AutoLoginHandle::GetUnionID() const
{
    const bool isMessenger = m_UserName.empty() && m_tokenLogin && m_tokenLogin->platform == "rj_mobile";
    return isMessenger ? std::string(m_tokenLogin->user_name) : std::string();
}

void AutoLoginHandle::CloudLogin()
{
    GameStatus& status = GameStatus::Instance();
    if (status.m_UnHandleLoginReqCount > 0)
        return;
    Managers::Net()->CloudReport(10100, "F({AutoLoginHandle}:{CloudLogin}) game login start");
    status.SendClientAdditionalInfo();
    const CloudConfig& cloud = CloudConfig::Instance();
    protocol::CloudLoginReq3rd request;
    request.user_name = status.m_UserNameStr;
    request.platform = status.m_PlatformName;
    request.hwid = DeviceId();
    request.token = Bytes(status.m_UserTockenStr);
    request.space_resource_id = cloud.cloud_space_resource_id;
    request.data = nlohmann::json{{"trace_id", cloud.cloud_trace_id}}.dump();
    Send(std::move(request));
    ++status.m_UnHandleLoginReqCount;
}

void AutoLoginHandle::HandleConnectServer()
{
    CDebug::Log("HandleConnectServer");
    WatchReturn();
    GameStatus& status = GameStatus::Instance();
    if (!m_UserName.empty() && !status.m_LoginMD5Buff.empty()) {
        status.SendClientAdditionalInfo();
        return SendDigest(common::SmallLetters(m_UserName));
    }
    if (m_tokenLogin) {
        status.SendClientAdditionalInfo();
        return Send(*m_tokenLogin);
    }
    // Nobody can be logged in without being asked.
    HandleError();
    Managers::Net()->Disconnect();
    Client::Instance().FSM.Transition(GameState::SelectServer);
}

void AutoLoginHandle::HandleLogin()
{
    Modules::Net()->Send(protocol::GetRoleListReq());
    WatchReturn();
}

void AutoLoginHandle::HandleSelelctRole(uint64_t roleGuid)
{
    GameStatus& status = GameStatus::Instance();
    if (!std::exchange(status.m_WaitEnterGame, true)) {
        protocol::EnterGSReqEx request;
        request.roleguid = roleGuid;
        request.clienttype = protocol::CLIENT_TYPE_3D_MOBILE;
        Modules::Net()->Send(request);
    }
    m_DOJumpServer = false;
    m_SelcetRoleGUID = 0;
    WatchReturn();
}

void AutoLoginHandle::DoServerSelect(int index)
{
    const std::vector<std::string>& names = ServerList::Instance().GetServerNameList();
    if (names.empty())
        return MessageBox::Tell("现在没有可以登录的服务器，请稍后再试。");
    GameStatus& status = GameStatus::Instance();
    // The other way to log in came to nothing, and he chooses anew.
    if (!m_connectsWith.empty() && status.m_UserTockenStr == m_connectsWith) {
        status.m_UserNameStr.clear();
        status.m_UserTockenStr.clear();
        status.m_PlatformName.clear();
    }
    status.m_CurServerName = names[index < 0 || size_t(index) >= names.size() ? 0 : size_t(index)];
    if (status.m_OemPlatform.empty() || CloudMode::CloudClient) // there is no phone that could log in
        Managers::Net()->ConnectToServer();
    else
        SDKDelegate::Instance().Login();
}

void AutoLoginHandle::DoJumpServer2(uint32_t areaId)
{
    ServerList& servers = ServerList::Instance();
    GameStatus& status = GameStatus::Instance();
    m_DOJumpServer = true;
    status.m_TryReConnectGate = false;
    Managers::Net()->Disconnect();
    const auto fail = [&](const std::string& text, MESSAGE_TYPE type) {
        HandleError();
        status.m_JumpServerStatus = 0;
        MessageBox::Tell(text, type);
    };
    if (const auto area = servers.GetJumpServerInfoList().find(int(areaId));
        area != servers.GetJumpServerInfoList().end()) {
        servers.SetJumpAreaId(int(areaId));
        if (area->second.empty())
            return fail("跨服列表不存在！", MESSAGE_DEFAULT);
    } else { // back home
        status.m_JumpServerStatus = 0;
        const std::vector<LoginServerInfo>& home = servers.GetServerInfoList();
        if (home.empty() || home.front()._RealAreaID.empty())
            return fail("跨服配置错误！", MESSAGE_DEFAULT);
        if (common::WholeNumber<uint32_t>(home.front()._RealAreaID) != areaId)
            return fail(LanguageText(351), KICKOFF_FROMSERVER);
    }
    status.m_CurServerName = servers.GetServerInfoList().front()._SvrName;
    Managers::Net()->ConnectToServer();
}

void AutoLoginHandle::DoReLogin()
{
    if ((m_UserName.empty() || m_PassWord.empty()) && !m_tokenLogin)
        return;
    Managers::Net()->Disconnect();
    Managers::Net()->ConnectToServer();
}

void AutoLoginHandle::ConnectAs(const std::string& user, const std::string& token, const std::string& platform)
{
    const std::vector<std::string>& servers = ServerList::Instance().GetServerNameList();
    if (servers.empty())
        return MessageBox::Tell(LanguageText(504));
    GameStatus& status = GameStatus::Instance();
    status.m_CurServerName = servers.front();
    status.m_UserNameStr = status.m_LoginUserName = user;
    status.m_UserTockenStr = m_connectsWith = token;
    status.m_PlatformName = platform;
    CDebug::Log("user name  = {0}", user);
    CDebug::Log("user plat  = {0}", platform);
    Managers::Net()->TestInitialize();
}

void AutoLoginHandle::ConnectByPhone(const std::string& phone, const std::string& token)
{
    AccountSetting& account = AccountSettingDataPool::Instance().GetAccountSetting();
    account.m_LastLoginAccoutType = LOGIN_PHONE;
    account.m_PhoneNum = phone;
    account.m_PhoneLoginToken = token;
    AccountSettingDataPool::Instance().SaveAccountSetting();
    GameStatus::Instance().m_IsPhoneLogin = true;
    ConnectAs(phone, "M2^" + token + "^" + GameStatus::Instance().m_Package, "webrj");
}

bool AutoLoginHandle::IsCanAutoRelogin()
{
    constexpr uint32_t AUTOLOGIN_VALID_TICK = 30000;
    constexpr size_t AUTOLOGIN_VALID_COUNT = 5;
    const uint32_t now = TimerManager::Instance().g_curTime;
    std::erase_if(m_AutoLoginTick, [&](uint32_t tick) { return now - tick >= AUTOLOGIN_VALID_TICK; });
    m_AutoLoginTick.push_back(now);
    if (m_AutoLoginTick.size() <= AUTOLOGIN_VALID_COUNT)
        return true;
    CDebug::Log("too many auto login tick. count:{0}", m_AutoLoginTick.size());
    return false;
}

void AutoLoginHandle::HandleError()
{
    m_DOJumpServer = false;
    m_SelcetRoleGUID = 0;
    m_DoAutoReLogin = No;
}

void AutoLoginHandle::SaveUserName(const std::string& account)
{
    GameStatus::Instance().m_LoginUserName = account;
    GameStartSetting& start = GameStartConfigDataPool::Instance().GetGameStartSetting();
    start.m_SaveLoginName = true;
    start.m_LoginName = account;
    GameStartConfigDataPool::Instance().SaveGameStartSetting();
}

void AutoLoginHandle::SavePassword(const std::string& password, const std::string& account)
{
    if (account.empty())
        return;
    engine::Preferences::Set(PasswordKey(account),
                             Crypto::AESEncrypt(password, common::Encoding::Utf8, Crypto::Key(), Crypto::IvKey()));
    engine::Preferences::Save();
}

void AutoLoginHandle::SaveAccount()
{
    if (m_UserName.empty())
        return;
    if (m_RemembersAccount) {
        SavePassword(m_PassWord, m_UserName);
        return SaveUserName(m_UserName);
    }
    engine::Preferences::Remove(PasswordKey(m_UserName));
    engine::Preferences::Save();
    GameStatus::Instance().m_LoginUserName = m_UserName;
    GameStartSetting& start = GameStartConfigDataPool::Instance().GetGameStartSetting();
    start.m_SaveLoginName = false;
    start.m_LoginName.clear();
    GameStartConfigDataPool::Instance().SaveGameStartSetting();
}

std::string AutoLoginHandle::GetPwd(const std::string& account)
{
    const std::string stored = account.empty() ? "" : engine::Preferences::GetText(PasswordKey(account));
    try {
        return stored.empty() ? stored
                              : Crypto::AESDecrypt(stored, common::Encoding::Utf8, Crypto::Key(), Crypto::IvKey());
    } catch (const std::exception&) {
        CDebug::LogError("the saved password can't be used any more");
        return {};
    }
}
