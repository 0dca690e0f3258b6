// What the game server does by itself. Each feature is one source: rows of a message and the function that answers it,
// and structs for what it remembers. Nothing else has to know it. A bank, say, would be bank.cpp:
//
//     #include "sample/server/feature.h"
//
//     #include "game/protocol/tables.h" // behind all others; makes RECORD define its table
//
//     namespace protocol {
//     RECORD(BankAccount, (u32,gold)) // kept for each role, also when the server starts anew
//     }
//     namespace sample {
//     namespace {
//
//     struct Counter { bool isOpen = false; }; // as long as the session
//
//     void OnGold(Client& client, const BankGoldReq& request)
//     {
//         if (!client.Get<Counter>().isOpen)
//             return;
//         client.OfRole<BankAccount>().gold += request.gold;
//         client.Send(BankGoldAck{request.gold});
//     }
//
//     const Enter s_bank{{.inWorld = {On(OnGold)}}};
//
//     } // namespace
//     } // namespace sample
//
// A script (game_script.h) that answers the same message comes first.
#pragma once

#include "game/protocol/codec.h"
#include "game/protocol/tunnel.h"
#include "sample/server/game_server.h"

#include <functional>
#include <utility>
#include <vector>

namespace sample {

struct Answer {
    const protocol::Layout* message = nullptr;
    protocol::u16 number = 0; // of a tunnelled message instead
    std::function<void(Client&, const void*)> function;
};

template <protocol::Declared T>
Answer On(void (*function)(Client&, const T&))
{
    return {&T::kLayout, 0,
            [function](Client& client, const void* message) { function(client, *static_cast<const T*>(message)); }};
}

// The same for a tunnelled message.
template <std::derived_from<google::protobuf::Message> T>
Answer On(void (*function)(Client&, const T&))
{
    return {nullptr, protocol::Tunnel::NumberOf(*T::descriptor()), [function](Client& client, const void* bytes) {
                T message;
                const auto& data = *static_cast<const std::vector<uint8_t>*>(bytes);
                if (message.ParseFromArray(data.data(), int(data.size())))
                    function(client, message);
            }};
}

struct Feature {
    // By who may ask: everybody, those who are logged in, those whose role is in the world.
    std::vector<Answer> anybody, loggedIn, inWorld;
    std::vector<Answer> sends; // what goes out to a client, scripts' messages included
    // Whether the role may not ask for that now. It has told why, and nobody answers.
    bool (*forbids)(Client&, const protocol::Layout& request) = nullptr;

    void (*connects)(Client&) = nullptr;  // the client may speak now
    void (*enters)(Client&) = nullptr;    // its role has come into the world
    void (*leaves)(Client&) = nullptr;    // its role goes, or its connection has ended
    void (*lives)(GameServer&) = nullptr; // some twenty times a second
};

struct Enter {
    explicit Enter(Feature feature) { All().push_back(std::move(feature)); }

    static std::vector<Feature>& All()
    {
        static std::vector<Feature> features;
        return features;
    }
};

} // namespace sample
