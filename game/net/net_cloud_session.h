// The connection of a client on a cloud device to the controller of that device: says who plays there, tells how it
// goes, and takes the controller's orders. It comes back by itself when it was cut. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"
#include "game/net/sockets.h"

#include "engine/core/routine.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

class NetCloudSession final : public Singleton<NetCloudSession>, SocketEvents {
public:
    // To the port that the device's configuration names.
    void Connect();
    void Stop(); // for good
    bool IsConnecting() const { return m_session != 0 && m_state == Accepted; }

    // False while nobody listens: what isn't sent at once is dropped.
    bool Report(int state, std::string_view text, std::string_view additional);
    bool Log(std::string_view text, int level = 0);
    // The role is in the world; before, it was starting.
    void SwitchNextStage() { m_stage = Running; }

    static inline Door<bool()> IsFighting{"whether the player's role fights by itself"};

private:
    enum State { Waiting, Greeted, Accepted, Ended };
    enum Stage { Starting, Running };

    engine::Routine Live();
    void Start();
    void Update();
    void Fail(bool isLate);
    void Close(State state);
    void Greet();
    void OnAnswer(protocol::Bytes answer);
    bool SendProtobufMsg(const google::protobuf::Message& message);

    void OnEstablish(SocketSession session) override;
    void OnRecv(SocketSession session, protocol::Bytes frame) override;
    void OnError(SocketSession session, int systemError) override;
    void OnTerminate(SocketSession session) override;

    State m_state = Waiting;
    Stage m_stage = Starting;
    SocketSession m_session = 0;
    bool m_isFirst = true;     // attempt
    int64_t m_deadline = 0;    // of the attempt under way, in milliseconds since 1970; 0 is none
    uint32_t m_lastTime = 0;   // of a beat or an attempt, in seconds
    protocol::Buffer m_buffer; // of what is sent
};
