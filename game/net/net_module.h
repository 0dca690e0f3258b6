// The one connection to the game's servers: picks the best address, greets, sends and receives messages.
//
//     MoveReq move;
//     move.dst_x = 10;
//     Modules::Net()->Send(move);
//
// Received messages go to the functions registered with protocol::Handlers. The bus tells FM::Connected,
// FM::Disconnected (after everything that had arrived before was handled) and FM::NoNet. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/framework/modules.h"
#include "game/net/net_adapter.h"
#include "game/net/net_status.h"
#include "game/net/sockets.h"
#include "game/protocol/codec.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace google::protobuf {
class Message;
}

class NetModule final : public Module, public SocketEvents {
public:
    ModuleType Type() const override { return ModuleType::NetModule; }

    // Closes what was open, without a notice, and tries all addresses at once. False without addresses or with lists of
    // different length.
    bool Connect(const std::vector<std::string>& ips, const std::vector<std::string>& ports);
    bool Connect(const std::string& ip, int port);
    // Goes through those addresses one by one: takes the next as CurrentIP and CurrentPort. False after the last.
    bool ChooseIPPort();
    // Sends what waits, then closes.
    void Disconnect(bool DenyNotify = false);

    bool IsConnected() const { return IsEnableSend(); }
    bool IsConnecting() const { return CurrentNetStatus == NETSTATE_CONNECTING; }
    // What was sent last hasn't got through: whoever asks again may get it twice.
    bool IsStuck() const { return Sockets::Instance().IsStuck(m_CurrenSocketSession); }
    bool IsEnableSend() const { return CurrentNetStatus == NETSTATE_RUN && m_CurrenSocketSession != 0; }

    // Puts the message into the queue, which leaves at the end of the frame. False, and nothing is queued, without a
    // connection or when the message has an array shorter than its count.
    template <protocol::Declared T>
    bool Send(const T& message)
    {
        return Send(T::kLayout, &message);
    }
    bool Send(const protocol::Layout& layout, const void* message);

    // Inside the framed message of its server. False for the cloud controller's, which have a session of their own.
    bool SendProtobufMsg(const google::protobuf::Message& message);

    // On behalf of the hero companion with that role id.
    template <protocol::Declared T>
    bool SendDummyPkg(uint64_t dummy_guid, const T& message)
    {
        return SendDummyPkg(dummy_guid, T::kLayout, &message);
    }
    bool SendDummyPkg(uint64_t dummy_guid, const protocol::Layout& layout, const void* message);
    // A message about the hero companion arrived inside another: module, protocol, body. It is handled at once.
    void HandleDummyPkg(protocol::Bytes package);
    // While that message is handled.
    bool IsUseDummyPkg() const { return m_IsUseDummyPkg; }

    // Sends the queue now.
    void SendDispatch();
    // Handles the frame's share of what has arrived.
    void RecvDispatch();
    size_t RecvPackageCount() const { return m_recvCount; }

    void OnEstablish(SocketSession) override;
    void OnRecv(SocketSession, protocol::Bytes frame) override;
    void OnError(SocketSession, int systemError) override;
    void OnTerminate(SocketSession) override;

    uint32_t ZoneID = 0; // the server list's area
    NetStatus CurrentNetStatus = NETSTATE_INI;
    std::string CurrentIP;
    int CurrentPort = 0;
    bool InGame = false;
    int m_ReconnetType = 0;
    bool m_ShowTerminateMsgBox = true;

    // The milliseconds that one step of the player's role takes; 0 without a role. Steps are asked for at most once in
    // two of them.
    static inline Door<uint32_t()> MoveSpeed{"how long a step of the player's role takes"};

protected:
    bool OnInitialization() override;
    engine::Routine OnStart() override;
    void OnUpdate() override;
    void OnStop() override;
    void OnRelease() override;

private:
    engine::Routine RecvTask();
    engine::Routine SendTask();
    void Dispatch(uint16_t module, uint16_t protocol, protocol::Bytes body);
    bool SocketSend(protocol::Bytes frame);
    bool MayMove();
    void ConnectTo(const std::string& ip, int port);
    void TellNoNet();
    void TellDisconnected();
    void RemoveTick();

    std::vector<std::string> m_IPs, m_Ports;
    int m_CurrentIndex = -1; // of ChooseIPPort
    NetAdapter m_NetAdapter;
    SocketSession m_CurrenSocketSession = 0;
    int m_WriteIOException = 0; // failed sends since the last good one
    bool m_IsUseDummyPkg = false;
    uint32_t m_MoveReqTimer = 0; // when the last step was asked for; 0 is never

    // Whole frames, one after the other.
    protocol::Buffer m_send;
    protocol::Buffer m_recv;
    size_t m_recvFrom = 0; // what lies before is handled
    size_t m_recvCount = 0;
    std::string m_fault; // of the last message that couldn't be read
    bool m_isDispatching = false;
    bool m_dropsRest = false; // the connection was closed by a handler
    bool m_hasEnded = false;  // by the server; to be told when all it sent is handled
};
