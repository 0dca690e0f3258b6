// What lies on the ground: things that fallen creatures leave behind, and that people throw away.
#pragma once

#include "sample/server/game_server.h"

#include <cstdint>
#include <functional>

namespace sample {

struct Loot {
    static constexpr uint16_t kCoins = 65531;

    uint16_t kind = 0; // none when nothing lies there
    int amount = 0;
    uint64_t guid = 0; // on the map

    // From the tile where the role stands, if it may have it and has room for its kind. Coins need none.
    static Loot Take(Client& client, const std::function<bool(uint16_t kind, uint64_t guid)>& hasRoom);
    // To where the role stands. Answers what the thing is on the map.
    static uint64_t Leave(Client& client, uint64_t thing, uint16_t kind);
};

} // namespace sample
