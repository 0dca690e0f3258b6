// What fallen creatures leave behind in the town.
#pragma once

#include "sample/server/game_server.h"

#include <cstdint>

namespace sample {

struct Loot {
    static constexpr uint16_t kCoins = 65531;

    uint16_t kind = 0; // none when nothing lies there
    int amount = 0;

    // From the tile where the role stands, if it may have it.
    static Loot Take(Client& client);
};

} // namespace sample
