#include "game/net/net_module.h"

#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/framework/message_module.h"
#include "game/framework/timers.h"
#include "game/net/network_utility.h"
#include "game/net/sent_watch.h"
#include "game/protocol/frame.h"
#include "game/protocol/handlers.h"
#include "game/protocol/tunnel.h"
#include "game/protocol/tunnel_messages.h"

#include <algorithm>
#include <cstring>
#include <utility>

GAME_CLASS(Module, NetModule)

namespace {

using protocol::Bytes;
using protocol::FrameHeader;

constexpr const char* kTick = "NET_CONNECT_TICK";
constexpr size_t kLargestKept = 8 << 20; // a queue that grew beyond it gives its memory back

constexpr uint16_t kGameServer = 3, kMoveReq = 17, kRoleAttrNtf = 27, kRoleAttrExtNtf = 28, kDummyPackage = 257;

void Empty(protocol::Buffer& queue)
{
    if (queue.Capacity() > kLargestKept)
        queue = {};
    queue.Clear();
}

} // namespace

bool NetModule::OnInitialization()
{
    EnableMono();
    return true;
}

engine::Routine NetModule::OnStart()
{
    Behaviour()->StartRoutine(RecvTask());
    Behaviour()->StartRoutine(SendTask());
    co_await engine::NextFrame();
}

void NetModule::OnUpdate()
{
    Sockets::Instance().Run(10);
    m_NetAdapter.Update();
}

void NetModule::OnStop()
{
    RemoveTick();
}

void NetModule::OnRelease()
{
    Disconnect(false);
}

engine::Routine NetModule::RecvTask()
{
    for (;;) {
        RecvDispatch();
        co_await engine::NextFrame();
    }
}

engine::Routine NetModule::SendTask()
{
    for (;;) {
        SendDispatch();
        co_await engine::NextFrame();
    }
}

bool NetModule::Connect(const std::vector<std::string>& ips, const std::vector<std::string>& ports)
{
    Disconnect(true);
    m_IPs = ips;
    m_Ports = ports;
    const bool isStarted =
        m_NetAdapter.Start(ips, ports, ZoneID, [this](const std::string& ip, int port, const std::string&) {
            CurrentIP = ip;
            CurrentPort = port;
            if (ip.empty())
                TellNoNet();
            else
                ConnectTo(ip, port);
        });
    if (!isStarted)
        CDebug::LogError("no server can be tried: {0} addresses, {1} ports", ips.size(), ports.size());
    return isStarted;
}

bool NetModule::Connect(const std::string& ip, int port)
{
    return Connect(std::vector{ip}, std::vector{std::to_string(port)});
}

bool NetModule::ChooseIPPort()
{
    const size_t next = size_t(m_CurrentIndex + 1);
    if (m_IPs.size() != m_Ports.size() || next >= m_IPs.size())
        return false;
    m_CurrentIndex = int(next);
    CurrentIP = m_IPs[next];
    CurrentPort = std::atoi(m_Ports[next].c_str());
    return true;
}

void NetModule::ConnectTo(const std::string& ip, int port)
{
    CurrentNetStatus = NETSTATE_CONNECTING;
    CDebug::Log("开始连接[{0}]：{1}:{2}", NetworkUtility::GetTickCountM(), ip, port);
    m_CurrenSocketSession = Sockets::Instance().Connect(ip, port, *this);
}

void NetModule::Disconnect(bool DenyNotify)
{
    RemoveTick();
    m_NetAdapter.Stop();
    for (size_t at = 0; at < m_send.Size() && IsEnableSend();) {
        const size_t length = FrameHeader::Of(m_send.Data() + at).length;
        SocketSend(Bytes(m_send).subspan(at, length));
        at += length;
    }
    Empty(m_send);
    if (m_isDispatching)
        m_dropsRest = true; // the handler's own batch goes on
    else
        Empty(m_recv), m_recvFrom = m_recvCount = 0;
    Sockets::Instance().Disconnect(std::exchange(m_CurrenSocketSession, 0));
    CurrentNetStatus = NETSTATE_INI;
    m_hasEnded = false;
    if (!DenyNotify)
        TellDisconnected();
}

void NetModule::OnEstablish(SocketSession session)
{
    CDebug::Log("连接成功");
    CurrentNetStatus = NETSTATE_RUN;
    m_CurrentIndex = -1;
    m_WriteIOException = 0;
    RemoveTick();
    if (TimerModule* timer = Modules::Timer())
        timer->AddTimer(
            kTick,
            [this](const std::string&) {
                if (IsEnableSend() && m_WriteIOException > 0) // else what arrived last may still wait
                    Disconnect(false);
            },
            800, TimerEventType::Repeat);
    Sockets::Instance().Send(session, GetHandshakePkg(1, ZoneID));
    if (MessageModule* bus = Modules::Message())
        bus->Send(FM::Connected);
}

void NetModule::OnRecv(SocketSession, Bytes frame)
{
    if (frame.size() < sizeof(FrameHeader))
        return;
    if (m_recvFrom > m_recv.Size() / 2 && !m_isDispatching) { // most of it is handled
        const size_t rest = m_recv.Size() - m_recvFrom;
        std::memmove(m_recv.Data(), m_recv.Data() + m_recvFrom, rest);
        m_recv.Cut(rest);
        m_recvFrom = 0;
    }
    m_recv.Append(frame);
    ++m_recvCount;
}

void NetModule::OnError(SocketSession, int systemError)
{
    CDebug::LogWarning("{0}:{1} can't be reached: {2}", CurrentIP, CurrentPort, std::strerror(systemError));
    m_CurrenSocketSession = 0;
    TellNoNet();
}

void NetModule::OnTerminate(SocketSession)
{
    m_CurrenSocketSession = 0;
    m_hasEnded = true;
}

void NetModule::TellNoNet()
{
    CurrentNetStatus = NETSTATE_TEST_FAILED;
    m_CurrentIndex = -1;
    if (MessageModule* bus = Modules::Message())
        bus->Send(FM::NoNet, 0, 1);
}

void NetModule::TellDisconnected()
{
    if (MessageModule* bus = Modules::Message()) {
        CDebug::Log("发送了消息 FM.Disconnected");
        bus->Send(FM::Disconnected);
    }
}

void NetModule::RemoveTick()
{
    if (TimerModule* timer = Modules::Timer())
        timer->DelTimer(kTick);
}

bool NetModule::SendProtobufMsg(const google::protobuf::Message& message)
{
    const protocol::AnyMessage wrapper = protocol::Tunnel::Wrap(message);
    return wrapper && !wrapper.As<protocol::ProtobufRobotCtl>() && Send(wrapper.GetLayout(), wrapper.Get());
}

bool NetModule::Send(const protocol::Layout& layout, const void* message)
{
    if (SentWatch::See)
        SentWatch::See(layout, message);
    if (!IsConnected())
        return false;
    if (std::string fault; !protocol::AppendFrame(layout, message, m_send, &fault)) {
        CDebug::LogError("Error : {0} , {1}: {2}", layout.module, layout.protocol, fault);
        return false;
    }
    return true;
}

bool NetModule::SendDummyPkg(uint64_t dummy_guid, const protocol::Layout& layout, const void* message)
{
    // Sent as any message, then wrapped where it lies: its guid and length go in front of its ids.
    const size_t start = m_send.Size();
    SentWatch::Hero = dummy_guid;
    const bool isSent = Send(layout, message);
    SentWatch::Hero = 0;
    if (!isSent)
        return false;
    struct [[gnu::packed]] {
        FrameHeader header;
        uint64_t guid;
        int32_t length;
    } wrapper{};
    constexpr size_t kIds = offsetof(FrameHeader, module); // stay in front of the inner body
    const size_t inner = m_send.Size() - start - kIds;
    m_send.Add(sizeof wrapper - kIds);
    uint8_t* const frame = m_send.Data() + start;
    std::memmove(frame + sizeof wrapper, frame + kIds, inner);
    wrapper.header = {uint32_t(sizeof wrapper + inner), kGameServer, kDummyPackage};
    wrapper.guid = dummy_guid;
    wrapper.length = int32_t(inner);
    std::memcpy(frame, &wrapper, sizeof wrapper);
    return true;
}

void NetModule::SendDispatch()
{
    size_t at = 0, kept = 0;
    bool isMoveHeld = false; // later steps don't overtake the one that waits
    while (at < m_send.Size() && IsEnableSend()) {
        uint8_t* const frame = m_send.Data() + at;
        const FrameHeader header = FrameHeader::Of(frame);
        at += header.length;
        if (header.Is(kGameServer, kMoveReq) && (isMoveHeld || !MayMove())) {
            isMoveHeld = true;
            std::memmove(m_send.Data() + kept, frame, header.length);
            kept += header.length;
        } else {
            SocketSend({frame, header.length});
        }
    }
    const size_t rest = m_send.Size() - at;
    if (rest && kept != at)
        std::memmove(m_send.Data() + kept, m_send.Data() + at, rest);
    m_send.Cut(kept + rest);
}

bool NetModule::MayMove()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    const uint32_t speed = MoveSpeed();
    if (m_MoveReqTimer && now - m_MoveReqTimer < 2 * speed)
        return false;
    m_MoveReqTimer = now;
    return true;
}

bool NetModule::SocketSend(Bytes frame)
{
    if (Sockets::Instance().Send(m_CurrenSocketSession, frame)) {
        m_WriteIOException = 0;
        return true;
    }
    const FrameHeader header = FrameHeader::Of(frame.data());
    CDebug::LogError("message {0}/{1} could not be sent", header.module, header.protocol);
    ++m_WriteIOException; // the tick closes the connection
    return false;
}

// A burst is spread over frames: at least 300 messages in each, and a third of a long backlog. Attribute notices come
// in large numbers and don't count.
void NetModule::RecvDispatch()
{
    m_isDispatching = true;
    size_t budget = std::max<size_t>(300, m_recvCount / 3);
    size_t at = m_recvFrom; // nobody moves the queue meanwhile
    for (; budget > 0 && m_recvCount > 0; --m_recvCount) {
        const uint8_t* const frame = m_recv.Data() + at;
        const FrameHeader header = FrameHeader::Of(frame);
        at += header.length;
        if (!header.Is(kGameServer, kRoleAttrNtf) && !header.Is(kGameServer, kRoleAttrExtNtf))
            --budget;
        // The answer to the handshake looks like a message 0/0.
        if (!header.Is(0, 0))
            Dispatch(header.module, header.protocol, {frame + sizeof header, header.length - sizeof header});
    }
    m_recvFrom = at;
    m_isDispatching = false;

    if (std::exchange(m_dropsRest, false) || m_recvCount == 0) {
        Empty(m_recv);
        m_recvFrom = m_recvCount = 0;
    }
    if (m_recvCount == 0 && std::exchange(m_hasEnded, false))
        TellDisconnected();
}

void NetModule::Dispatch(uint16_t module, uint16_t protocol, Bytes body)
{
    try {
        if (!protocol::Handlers::Dispatch(module, protocol, body, m_fault))
            CDebug::LogError("Dispatch failed  moduleid={0}  protocolid={1}: {2}", module, protocol, m_fault);
    } catch (const std::exception& error) {
        CDebug::LogException(fmt::format("the handler of message {}/{} failed: ", module, protocol), error);
    }
}

void NetModule::HandleDummyPkg(Bytes package)
{
    uint16_t ids[2];
    if (package.size() < sizeof ids)
        return;
    std::memcpy(ids, package.data(), sizeof ids);
    if (ids[0] == kGameServer && ids[1] == kDummyPackage) {
        CDebug::LogError("a hero's package inside a hero's package is dropped");
        return;
    }
    const bool before = std::exchange(m_IsUseDummyPkg, true);
    Dispatch(ids[0], ids[1], package.subspan(sizeof ids));
    m_IsUseDummyPkg = before;
}
