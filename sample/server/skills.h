// What a role has learned, or its hero while he speaks.
#pragma once

#include "sample/server/game_server.h"

#include <cstdint>
#include <vector>

namespace sample {

struct Skills {
    // The first levels of what it can do. What it has practised is at a later one; the client hears of all.
    static void Teach(Client& client, const std::vector<uint16_t>& first);
    static bool Has(Client& client, uint16_t id);
    // It was used once more. Practice leads to the next level, as soon as the role has grown enough for that.
    static void Practise(Client& client, uint16_t id);
};

} // namespace sample
