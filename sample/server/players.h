// Players by their numbers and names.
#pragma once

#include "game/protocol/role_records.h"
#include "sample/server/game_server.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace pb::ClientGS {
class ROLE_INFO;
}

namespace sample {

struct Players {
    // Of the client's role in the world.
    static const protocol::ROLE_BRIEF_INFO* Of(Client& client);
    static std::string NameOf(Client& client);

    // In the world; null for whoever isn't.
    static Client* Find(GameServer& server, uint64_t role);
    static Client* Find(GameServer& server, std::string_view name);
    // As long as others wait for him: also while his line is cut, but not for long, nor once he has left his role.
    static bool IsStaying(GameServer& server, uint64_t role);
    // Wherever they are; null when nobody is called so.
    static const protocol::ROLE_BRIEF_INFO* Known(GameServer& server, uint64_t role);
    static const protocol::ROLE_BRIEF_INFO* Known(GameServer& server, std::string_view name);

    static void Describe(GameServer& server, uint64_t role, pb::ClientGS::ROLE_INFO& info);

    // Whether somebody or something may be called so. What other clients would read as a command may not.
    static bool IsName(std::string_view name);

    // A line of the system in his chat.
    static void Tell(Client& client, std::string text);

    // Whether he doesn't want to hear the other one.
    static bool HasBlocked(GameServer& server, uint64_t role, uint64_t other);
};

} // namespace sample
