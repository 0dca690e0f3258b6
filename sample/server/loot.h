// What fallen creatures leave behind in the town.
#pragma once

#include "sample/server/game_server.h"

#include <cstdint>
#include <functional>

namespace sample {

struct Loot {
    static constexpr uint16_t kCoins = 65531;

    uint16_t kind = 0; // none when nothing lies there
    int amount = 0;

    // From the tile where the role stands, if it may have it and has room for its kind. Coins need none.
    static Loot Take(Client& client, const std::function<bool(uint16_t kind)>& hasRoom);
};

} // namespace sample
