// What a role has learned, or its hero while he speaks.
#pragma once

#include "game/protocol/skill_messages.h"
#include "sample/server/game_server.h"

#include <cstdint>
#include <vector>

namespace sample {

struct Skills {
    // In place of all that it knew; the client hears of it.
    static void Teach(Client& client, std::vector<protocol::SKILL_INFO2> skills);
    static bool Has(Client& client, uint16_t id);
};

} // namespace sample
