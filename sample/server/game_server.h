// The game half of the sample server: connections, frames, and whatever a script says (game_script.h). What it does by
// itself stands in a source for each feature (feature.h).
#pragma once

#include "game/net/frame_stream.h"
#include "sample/server/game_script.h"
#include "sample/server/kept_records.h"
#include "sample/server/listener.h"
#include "sample/server/world_time.h"

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace google::protobuf {
class Message;
}

namespace sample {

class GameServer;

struct GameOptions {
    uint16_t port = 0;    // 0 takes a free one
    int delay = 0;        // milliseconds that a question and its answer are on the way
    int uneven = 0;       // up to so many more for each message, which keep their order
    int load = 0;         // what the server says of itself: 100 is full
    uint32_t refusal = 0; // other than 0: refuses every client
    int seats = 0;        // so many may be logged in, the others wait; 0 is no limit
    int crowd = -1;       // guests in the town that roles come to; less than 0: there is no town
    int day = 86'400'000; // milliseconds that a day of this world lasts
    bool echo = false;    // decodes each message and sends it back instead of acting on it
    bool shows = false;   // prints what comes and goes
    bool names = false;   // players must tell their real names first
};

// By the address of a variable of each type: `std::type_index` can take two sources' types of one name for the same.
using Parts = std::map<const void*, std::shared_ptr<void>>;
template <class T>
T& PartOf(Parts& parts)
{
    static constexpr char key = 0;
    std::shared_ptr<void>& part = parts[&key];
    if (!part)
        part = std::make_shared<T>();
    return *static_cast<T*>(part.get());
}

// What a person can go on with on another connection.
struct Session {
    std::string account; // in lower case; empty before the login
    uint64_t role = 0;   // in the world
    int64_t lastSeen = 0;
    Parts parts;
};

// A connection and the person behind it, as the features see them.
class Client {
public:
    Client(GameServer& server, Descriptor socket) : m_server(server), m_stream(std::move(socket)) {}

    GameServer& Server() { return m_server; }

    // Counts follow their arrays.
    template <protocol::Declared T>
    void Send(T message)
    {
        protocol::SetCounts(message);
        Send(T::kLayout, &message);
    }
    void Send(const protocol::Layout& layout, const void* message);
    void Send(const google::protobuf::Message& message);
    // Why something isn't done. `about` is the thing or role that it concerns.
    void Refuse(protocol::i32 code, uint64_t about = 0);
    void Close() { m_state = Gone; }

    bool IsOpen() const { return m_state == Open; }
    bool IsLoggedIn() const { return !session->account.empty() && IsOpen(); }
    bool IsInWorld() const { return session->role && IsOpen(); }

    // A feature's own part of the session.
    template <class T>
    T& Get()
    {
        return PartOf<T>(session->parts);
    }
    // What the server keeps of the account, and of the role in the world.
    template <protocol::Declared T>
    T& OfAccount();
    template <protocol::Declared T>
    T& OfRole();

    // The role comes into the world, or goes and tells the others.
    void EnterWorld(uint64_t role);
    void LeaveWorld();

    std::shared_ptr<Session> session = std::make_shared<Session>();
    std::string randomKey; // of this connection
    uint64_t hero = 0;     // in whose name all goes out, while it isn't 0

private:
    friend GameServer;

    // What is on the line, one way.
    struct Underway {
        int64_t arrives;
        std::vector<uint8_t> frame;
    };
    using Way = std::deque<Underway>;
    bool HasSlowLine() const;
    void PutOn(Way& way, protocol::Bytes frame);
    void Transmit(protocol::Bytes frame);
    void Deliver();

    GameServer& m_server;
    FrameStream m_stream;
    enum { Waiting, Open, Gone } m_state = Waiting;
    bool m_hasLeft = false; // has ended, and the others know it
    uint32_t m_zone = 0;
    Way m_comes, m_goes;
    std::vector<GamePlay> m_plays;
    int m_damage = 0; // of a thousand frames to it
    std::map<const GameBlock*, int64_t> m_repeatsAt;
};

class GameServer {
public:
    // Listens on the loopback address. Throws std::runtime_error when it can't. Several servers may share a world.
    explicit GameServer(GameOptions options, GameScript script = {},
                        std::shared_ptr<KeptRecords> kept = std::make_shared<KeptRecords>());
    ~GameServer();

    uint16_t Port() const { return m_options.port; }
    const GameOptions& Options() const { return m_options; }

    // Does all pending work; waits at most that long for some.
    void Poll(int milliseconds = 0);

    // Tells every client why, then ends.
    void Stop();

    // For the features. Walk by index: anybody may come while one is served.
    std::vector<std::unique_ptr<Client>>& Clients() { return m_clients; }
    KeptRecords& Kept() { return *m_kept; }
    std::vector<GameServer*> OfWorld() const; // the servers that share it, this one among them
    std::map<std::string, std::shared_ptr<Session>>& Sessions() { return m_sessions; }
    // A feature's own part of the world, as long as the server runs.
    template <class T>
    T& Get()
    {
        return PartOf<T>(m_parts);
    }
    // What the features do about it, as if the client had just sent it.
    void Usual(Client& client, const protocol::AnyMessage& cause);
    // The number of the day; it begins at midnight.
    uint32_t Today() const;
    // To everybody in the world.
    template <protocol::Declared T>
    void SendAll(const T& message)
    {
        for (const auto& client : m_clients)
            if (client->IsInWorld())
                client->Send(message);
    }

private:
    friend Client;

    void Accept();
    bool Take(Client& client, protocol::Bytes frame);
    void Greet(Client& client);
    void Serve(Client& client);
    void Begin(Client& client, const protocol::Layout* layout, std::string_view trigger, protocol::AnyMessage cause);
    void Play(Client& client, GamePlay& play);

    GameOptions m_options;
    GameScript m_script;
    std::shared_ptr<KeptRecords> m_kept;
    std::optional<Listener> m_listener; // none while nobody reaches the server
    int64_t m_reachedAt = 0;
    std::vector<std::unique_ptr<Client>> m_clients;
    std::map<std::string, std::shared_ptr<Session>> m_sessions; // by random key
    Parts m_parts;
    int64_t m_livesAt = 0;
    protocol::Buffer m_frame;
};

template <protocol::Declared T>
T& Client::OfAccount()
{
    return m_server.Kept().Of<T>(session->account);
}
template <protocol::Declared T>
T& Client::OfRole()
{
    return m_server.Kept().Of<T>(std::to_string(session->role));
}

} // namespace sample
