// The game half of the sample server: login, roles, the way into the world, and whatever a script says (game_script.h).
#pragma once

#include "game/net/frame_stream.h"
#include "game/protocol/role_records.h"
#include "sample/server/game_script.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace protocol {
struct ProtobufClientGS;
}

namespace sample {

struct GameOptions {
    uint16_t port = 0;    // 0 takes a free one
    int delay = 0;        // milliseconds until the handshake is answered
    int load = 0;         // what the server says of itself: 100 is full
    uint32_t refusal = 0; // other than 0: refuses every client
    bool echo = false;    // decodes each message and sends it back instead of acting on it
    bool shows = false;   // prints what comes and goes
};

class GameServer {
public:
    // Listens on the loopback address. Throws std::runtime_error when it can't.
    explicit GameServer(GameOptions options, GameScript script = {});
    ~GameServer();

    uint16_t Port() const { return m_options.port; }

    // Does all pending work; waits at most that long for some.
    void Poll(int milliseconds = 0);

    // Tells every client why, then ends.
    void Stop();

private:
    struct Client;
    struct Session;

    void Accept();
    bool Take(Client& client, protocol::Bytes frame);
    void Greet(Client& client);
    void Begin(Client& client, const protocol::Layout* layout, std::string_view trigger, protocol::AnyMessage cause);
    void Play(Client& client, GamePlay& play);
    void Usual(Client& client, const protocol::AnyMessage& cause);
    void AnswerTunnelled(Client& client, const protocol::ProtobufClientGS& wrapper);
    void Leave(Client& client);

    void Send(Client& client, const protocol::Layout& layout, const void* message);
    template <protocol::Declared T>
    void Send(Client& client, T message)
    {
        protocol::SetCounts(message);
        Send(client, T::kLayout, &message);
    }

    void LogIn(Client& client, const std::string& account, int32_t fault);

    GameOptions m_options;
    GameScript m_script;
    Descriptor m_listener;
    std::vector<std::unique_ptr<Client>> m_clients;
    std::map<std::string, std::vector<protocol::ROLE_BRIEF_INFO>> m_roles; // by account
    std::map<std::string, std::shared_ptr<Session>> m_sessions;            // by random key
    uint64_t m_lastRole = 1000;
    protocol::Buffer m_frame;
};

} // namespace sample
