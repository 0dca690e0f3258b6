#include "game/net/net_manager.h"

#include "common/encoding.h"
#include "common/json.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/now.h"
#include "game/framework/message_module.h"
#include "game/framework/timers.h"
#include "game/net/http_client_manager.h"
#include "game/net/net_cloud_session.h"
#include "game/net/net_module.h"
#include "game/protocol/login_messages.h"
#include "game/protocol/session_messages.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_data_manager.h"
#include "game/session/game_status.h"
#include "game/session/re_login.h"
#include "game/session/server_list.h"

#include <utility>

GAME_CLASS(Manager, NetManager)

namespace {

// States of the client, for its controller.
enum : int {
    game_net_connected = 10500,
    game_net_disconnected = 10501,
    game_net_disconnected_for_no_available_gateway = 10502,
    game_net_disconnected_for_forbid_reconnect = 10507,
};

GlobalAction State()
{
    return Client::Instance().FSM.CurrentStateID();
}

constexpr const char* kTriesOn = "NET_TRIES_ON";

constexpr uint32_t kAtOnce = 10000; // milliseconds
uint32_t s_cutAt = 0 - kAtOnce;     // the line in the world, the last time

// The line may come back while nobody looks: behind the box the client goes on trying.
void TryOn()
{
    constexpr int kPause = 5000; // milliseconds
    Modules::Timer()->AddTimer(
        kTriesOn,
        [](const std::string&) {
            if (State() != GlobalAction::InGame || GameStatus::Instance().m_IsQuitingGame)
                Modules::Timer()->DelTimer(kTriesOn);
            else if (Modules::Net()->CurrentNetStatus == NETSTATE_TEST_FAILED)
                Managers::Net()->ConnectToServer();
        },
        kPause, TimerEventType::Repeat);
}

} // namespace

bool NetManager::OnInitialization()
{
    MessageModule* const bus = Modules::Message();
    bus->Register(FM::Connected, {this, &NetManager::OnConnectedMessage});
    bus->Register(FM::Disconnected, {this, &NetManager::OnDisconnectedMessage});
    bus->Register(FM::NoNet, {this, &NetManager::OnNoNetMessage});
    bus->Register(FM::TickError, {this, &NetManager::OnTickErrorMessage});
    bus->Register(FM::TickRecovery, {this, &NetManager::OnTickRecoveryMessage});
    return true;
}

// Nobody is told any more, nor comes back.
void NetManager::OnRelease()
{
    MessageModule* const bus = Modules::Message();
    bus->UnRegister(FM::Connected, {this, &NetManager::OnConnectedMessage});
    bus->UnRegister(FM::Disconnected, {this, &NetManager::OnDisconnectedMessage});
    bus->UnRegister(FM::NoNet, {this, &NetManager::OnNoNetMessage});
    bus->UnRegister(FM::TickError, {this, &NetManager::OnTickErrorMessage});
    bus->UnRegister(FM::TickRecovery, {this, &NetManager::OnTickRecoveryMessage});
}

void NetManager::ConnectToServer()
{
    std::vector<std::string> ips, ports;
    for (const LoginServerInfo& server : ServerList::Instance().GetServerInfoList()) {
        ips.push_back(server._SvrIP);
        ports.push_back(server._SvrPort);
    }
    if (ips.empty())
        return CDebug::LogError("there is no server to connect to");
    const std::string& zone = ServerList::Instance().GetServerInfoList().front()._RealAreaID;
    const std::optional<uint32_t> number = common::WholeNumber<uint32_t>(zone);
    if (!number)
        return CDebug::LogError("the server list has \"{0}\" for a server's area", zone);
    Modules::Net()->ZoneID = *number;
    Modules::Net()->Connect(ips, ports);
}

void NetManager::NetInit()
{
    GameStatus::Instance().m_JumpServerStatus = 0;
}

void NetManager::Disconnect()
{
    GameStatus::Instance().m_UnHandleLoginReqCount = 0;
    NetModule* const net = Modules::Net();
    if (net->IsConnected()) {
        SendExitReq();
        net->Disconnect(false);
    } else {
        net->Disconnect(true); // it may be on its way
    }
    m_InitiativeDisconnect = true;
}

void NetManager::SendExitReq()
{
    const GameStatus& status = GameStatus::Instance();
    if (CloudMode::CloudClient || !status.m_IsSendExitGame)
        return;
    if (status.m_HasEnterGS) {
        CDebug::Log("发送退出包 ExitGSReq");
        protocol::ExitGSReq request;
        request.exittype = protocol::E_EXIT_EXITGS;
        Modules::Net()->Send(request);
    } else {
        CDebug::Log("发送退出包 LogoutRpt");
        Modules::Net()->Send(protocol::LogoutRpt());
    }
}

void NetManager::OnConnectedMessage(const BaseMessage&)
{
    CloudReport(game_net_connected, "F(NetManager:OnConnectedMessage) game net connected");
    m_InitiativeDisconnect = false;
    GameStatus& status = GameStatus::Instance();
    status.m_TryReConnectGate = true;
    m_showTickError = true;
    Modules::Timer()->DelTimer(kTriesOn);
    CloseNetMessageBox();
    // Cut while a role was entering another server: it isn't in the world there, so it logs in and enters anew.
    if (std::exchange(status.m_WaitEnterGame, false) && State() == GlobalAction::InGame) {
        ReLogin::m_DoAutoReLogin = ReLogin::InGame;
        ReLogin::m_SelcetRoleGUID = status.m_PlayerSelfID;
    }
    if (State() == GlobalAction::InGame && ReLogin::m_DoAutoReLogin != ReLogin::InGame && !ReLogin::m_DOJumpServer)
        SendReLoginReq();
}

// The key of the connection that was cut tells the server who comes back.
void NetManager::SendReLoginReq()
{
    CDebug::Log("SendReLoginReq");
    const std::vector<uint8_t>& key = GameDataManager::Instance().RandKey;
    protocol::ReLoginReq request;
    request.user_id = GameStatus::Instance().m_CurLoginUserID;
    request.session_key.assign(key.begin(), key.end());
    Modules::Net()->Send(request);
}

void NetManager::OnDisconnectedMessage(const BaseMessage& message)
{
    GameStatus& status = GameStatus::Instance();
    CDebug::Log("[OnDisconnected] 是否主动断开:{0},m_TryReConnectGate: {1},当前状态机: {2}", m_InitiativeDisconnect,
                status.m_TryReConnectGate, NameOf(State()));
    if (m_InitiativeDisconnect)
        return;
    if (status.m_TryReConnectGate) {
        if (State() == GlobalAction::InGame) { // once; the player decides about further attempts
            status.m_TryReConnectGate = false;
            const bool isAgain = Now() - std::exchange(s_cutAt, Now()) < kAtOnce;
            if (!isAgain || status.m_IsQuitingGame || Modules::Net()->m_ReconnetType != 0)
                return DoReconnet();
            // A server that takes the line and lets it go again has nobody behind it: it is asked with pauses.
            Modules::Net()->CurrentNetStatus = NETSTATE_TEST_FAILED;
            return OnNoNetMessage(message);
        }
        if (State() != GlobalAction::Login || ReLogin::m_DoAutoReLogin != ReLogin::FromLogin)
            ShowNotice(Notice::KickedOff);
    }
    CloudReport(game_net_disconnected, "F(NetManager:OnDisconnectedMessage) game net disconnected");
}

void NetManager::DoReconnet()
{
    if (GameStatus::Instance().m_IsQuitingGame && State() == GlobalAction::InGame) // nobody answers the farewell now
        return Client::Instance().FSM.Transition(GameState::SelectServer);
    Modules::Timer()->DelTimer(kTriesOn); // this one is asked for
    if (Modules::Net()->m_ReconnetType == 0)
        return ConnectToServer();
    ShowNotice(Notice::KickedOff);
    CloudReport(game_net_disconnected_for_forbid_reconnect,
                "F(NetManager:DoReconnet) game net disconnected for forbid reconnect");
}

void NetManager::ForgetCut()
{
    constexpr uint32_t kHolds = 1000; // milliseconds; a server that lets go sooner is asked with pauses, too
    s_cutAt = Now() - kAtOnce + kHolds;
}

void NetManager::OnNoNetMessage(const BaseMessage&)
{
    CDebug::Log("OnNoNetMessage");
    if (State() == GlobalAction::InGame) {
        if (Modules::Timer()->HasTimer(kTriesOn))
            return; // the player has been told
        TryOn();
    }
    CloseNetMessageBox();
    CloudReport(game_net_disconnected_for_no_available_gateway,
                "F(NetManager:OnNoNetMessage) game net disconnected for no available gateway");
    // Where servers are chosen, the web may know what has become of this one.
    const ServerList& servers = ServerList::Instance();
    const std::string address = servers.GetSiteValue("m_MergeServerUrl"), area = servers.GetSiteValue("m_AreaID");
    const std::optional<int> areaId = common::WholeNumber<int>(area);
    if (State() != GlobalAction::SelectServer || address.empty())
        return ShowNotice(Notice::Retry);
    if (!areaId) {
        CDebug::LogError("the server list has \"{0}\" for the area", area);
        return ShowNotice(Notice::Retry);
    }
    HttpClientManager::Instance().Get(
        address + "/gameserverapi.do?mod=gameserverapi&act=getmergetoserverid&GameServerID=" + std::to_string(*areaId),
        "MergeServer",
        [areaId](int code, const std::string&, const std::string& url, const std::optional<std::string>& data) {
            if (Modules::Net()->CurrentNetStatus != NETSTATE_TEST_FAILED) // the player has tried again meanwhile
                return;
            const std::string text = data ? common::DecodeUnknown(*data) : "";
            if (!text.empty())
                CDebug::Log("MergeServer Data = {0}, url = {1}", text, url);
            ShowNotice(code == 200 && !text.empty() && IsMergedServer(text, *areaId) ? Notice::Merged : Notice::Retry);
        });
}

bool IsMergedServer(std::string_view answer, int areaId)
{
    const auto number = [](const nlohmann::json& object, const char* key) {
        const auto found = object.find(key);
        if (found == object.end())
            return 0;
        return found->is_string() ? std::stoi(found->get<std::string>()) : found->get<int>();
    };
    int target = 0;
    try {
        const nlohmann::json object = nlohmann::json::parse(answer);
        if (number(object, "state") == 1)
            target = number(object, "mergetoserverid");
    } catch (const std::exception& error) {
        CDebug::LogError("MergeServer Error = {0}", error.what());
    }
    return target != areaId;
}

void NetManager::OnTickErrorMessage(const BaseMessage&)
{
    CDebug::Log("OnTickErrorMessage");
    if (!m_showTickError || State() != GlobalAction::InGame)
        return;
    m_showTickError = false;
    ShowNotice(Notice::ClockTrouble);
}

void NetManager::OnTickRecoveryMessage(const BaseMessage&)
{
    CDebug::Log("OnTickRecoveryMessage");
    CloseNetMessageBox();
}

void NetManager::CloudReport(int state, std::string_view text, std::string_view addition)
{
    if (CloudMode::CloudClient)
        NetCloudSession::Instance().Report(state, text, addition);
}

void NetManager::CloudLog(std::string_view text)
{
    if (CloudMode::CloudClient)
        NetCloudSession::Instance().Log(text);
}

void NetManager::CloudDisconnect()
{
    if (CloudMode::CloudClient)
        NetCloudSession::Instance().Stop();
}
