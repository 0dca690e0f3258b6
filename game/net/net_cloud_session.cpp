#include "game/net/net_cloud_session.h"

#include "game/base/debug.h"
#include "game/net/network_utility.h"
#include "game/protocol/frame.h"
#include "game/protocol/handlers.h"
#include "game/protocol/tunnel.h"
#include "game/session/cloud_config.h"
#include "game/util/device_utility.h"

#include "engine/core/world.h"

#include "RobotCtl.pb.h"

#include <cstring>
#include <utility>

namespace {

constexpr const char* kHost = "127.0.0.1";    // the device itself
constexpr int64_t kPatience = 15000;          // milliseconds
constexpr uint32_t kBeat = 11, kNextTry = 31; // seconds

#pragma pack(push, 1)
// Texts end with a zero.
struct HandShakeReq {
    int32_t body_size;
    uint32_t version;
    uint64_t space_resource_id, cloud_session_id;
    uint32_t zone_id;
    uint32_t process_id; // the time, for the controller only tells the attempts apart by it
    char user_account[256];
    char game_file[260];
    uint64_t role_guid;
    char role_name[64];
    char trace_id[256];
    uint32_t game_type;
};
struct HandShakeAck {
    int32_t body_size;
    uint64_t space_resource_id, cloud_session_id;
};
#pragma pack(pop)
static_assert(sizeof(HandShakeReq) == 880 && sizeof(HandShakeAck) == 20);

template <size_t Size>
void Put(char (&field)[Size], const std::string& text)
{
    std::memcpy(field, text.data(), std::min(text.size(), Size - 1));
}

// The device and the run, as all lines of the log name them.
std::string Name()
{
    const CloudConfig& cloud = CloudConfig::Instance();
    return fmt::format("[CLOUD][SpaceID:{} SessionID:{}]", cloud.cloud_space_resource_id, cloud.cloud_session_id);
}

} // namespace

void NetCloudSession::Connect()
{
    m_state = Waiting;
    m_isFirst = true;
    Start();
    engine::World::The().Host().StartRoutine(Live());
}

engine::Routine NetCloudSession::Live()
{
    while (m_state != Ended) {
        Update();
        co_await engine::NextFrame();
    }
}

void NetCloudSession::Start()
{
    m_deadline = NetworkUtility::GetTickCountM() + kPatience;
    m_session = Sockets::Instance().Connect(kHost, CloudConfig::Instance().cloud_port, *this);
}

void NetCloudSession::Update()
{
    if (m_deadline != 0 && NetworkUtility::GetTickCountM() >= m_deadline)
        return Fail(true);
    const uint32_t now = uint32_t(NetworkUtility::GetTickCountM() / 1000);
    const uint16_t port = CloudConfig::Instance().cloud_port;
    if (IsConnecting()) {
        if (now - m_lastTime < kBeat)
            return;
        m_lastTime = now;
        CDebug::Log("{} HeartBeatReq: {}:{}", Name(), kHost, port);
        SendProtobufMsg(pb::RobotCtl::HeartBeatReq());
    } else if (m_session == 0 && m_state == Waiting && now - m_lastTime >= kNextTry) {
        m_lastTime = now;
        m_isFirst = false;
        CDebug::Log("{} Reconnect Cloud: {}:{}", Name(), kHost, port);
        Start();
    }
}

// A controller that never answered the first time isn't there; one that was there may come back.
void NetCloudSession::Fail(bool isLate)
{
    CDebug::Log("{} {}: {}:{}", Name(), isLate ? "超时" : "无法连接", kHost, CloudConfig::Instance().cloud_port);
    Close(isLate && m_isFirst ? Ended : Waiting);
}

void NetCloudSession::Close(State state)
{
    m_deadline = 0;
    m_state = state;
    if (const SocketSession session = std::exchange(m_session, 0))
        Sockets::Instance().Disconnect(session);
}

void NetCloudSession::Stop()
{
    Close(Ended);
}

// ---- The connection

void NetCloudSession::OnEstablish(SocketSession session)
{
    if (session != m_session)
        return;
    m_state = Greeted;
    Greet();
}

void NetCloudSession::Greet()
{
    const CloudConfig& cloud = CloudConfig::Instance();
    HandShakeReq request{};
    request.body_size = sizeof request;
    request.version = 1;
    request.space_resource_id = cloud.cloud_space_resource_id;
    request.cloud_session_id = cloud.cloud_session_id;
    request.zone_id = cloud.zone_id;
    request.process_id = uint32_t(NetworkUtility::GetTickCountM() / 1000);
    Put(request.user_account, cloud.user_account);
    Put(request.game_file, cloud.cloud_game_file);
    request.role_guid = cloud.cloud_role_guid;
    Put(request.role_name, cloud.cloud_role_name);
    Put(request.trace_id, cloud.cloud_trace_id);
    request.game_type = cloud.cloud_game_type;
    CDebug::Log("{} OnEstablish Cloud: {}:{} processID:{}", Name(), kHost, cloud.cloud_port, request.process_id);
    Sockets::Instance().Send(m_session, {reinterpret_cast<const uint8_t*>(&request), sizeof request});
}

void NetCloudSession::OnRecv(SocketSession session, protocol::Bytes frame)
{
    if (session != m_session || frame.size() < sizeof(protocol::FrameHeader))
        return;
    if (m_state != Accepted)
        return OnAnswer(frame);
    const auto header = protocol::FrameHeader::Of(frame.data());
    Guarded("[CLOUD]", [&] {
        std::string fault;
        if (!protocol::Handlers::Dispatch(header.module, header.protocol, frame.subspan(sizeof header), fault))
            CDebug::Log("[CLOUD]Processing received errors: {}", fault);
    });
}

void NetCloudSession::OnAnswer(protocol::Bytes answer)
{
    const CloudConfig& cloud = CloudConfig::Instance();
    HandShakeAck ack{};
    if (answer.size() >= sizeof ack)
        std::memcpy(&ack, answer.data(), sizeof ack);
    if (answer.size() < sizeof ack || ack.space_resource_id != cloud.cloud_space_resource_id ||
        ack.cloud_session_id != cloud.cloud_session_id)
        return Close(Ended); // it is for another client
    m_deadline = 0;
    m_state = Accepted;
    CDebug::Log("{} Connected Cloud: {}:{} ", Name(), kHost, cloud.cloud_port);
    if (m_stage == Starting) {
        Report(10600, "F(NetCloudSession:OnRecv) game launcher net connected", "");
        return;
    }
    Report(10601, "F(NetCloudSession:OnRecv) game launcher net connected again", "");
    if (IsFighting())
        Report(10400, "F(NetCloudSession:OnRecv) game afk turn on", "");
}

void NetCloudSession::OnError(SocketSession session, int systemError)
{
    if (session != m_session)
        return;
    CDebug::Log("[CLOUD]OnError:module_error={0} system_error={1}", 0, systemError);
    m_session = 0;
    Fail(false);
}

void NetCloudSession::OnTerminate(SocketSession session)
{
    if (session != m_session)
        return;
    CDebug::Log("[CLOUD]OnTerminate");
    m_session = 0;
    Fail(false);
}

// ---- What it tells

bool NetCloudSession::Report(int state, std::string_view text, std::string_view additional)
{
    if (!IsConnecting())
        return false;
    CDebug::Log("[CLOUD]Report:state={0} msg={1} additional={2}", state, text, additional);
    pb::RobotCtl::ClientReport report;
    report.set_report_date_time(DeviceUtility::GetNowTime("%Y-%m-%d %H:%M:%S"));
    report.set_client_stage(m_stage);
    report.set_client_state(state);
    report.set_client_state_description(std::string(text));
    report.set_additional(std::string(additional));
    return SendProtobufMsg(report);
}

bool NetCloudSession::Log(std::string_view text, int level)
{
    if (!IsConnecting())
        return false;
    CDebug::Log("[CLOUD]Log:msg={0} level={1}", text, level);
    pb::RobotCtl::ClientLog line;
    line.set_level(level);
    line.set_message(std::string(text));
    return SendProtobufMsg(line);
}

bool NetCloudSession::SendProtobufMsg(const google::protobuf::Message& message)
{
    const protocol::AnyMessage wrapper = protocol::Tunnel::Wrap(message);
    if (m_session == 0 || !wrapper)
        return false;
    m_buffer.Cut(0);
    return protocol::AppendFrame(wrapper.GetLayout(), wrapper.Get(), m_buffer) &&
           Sockets::Instance().Send(m_session, {m_buffer.Data(), m_buffer.Size()});
}
