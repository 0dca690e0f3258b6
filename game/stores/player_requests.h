// What one asks of another player. The rooms of trade, friends and teams fill it in.
#pragma once

#include "game/base/door.h"

#include <cstdint>

struct PlayerRequests {
    static inline Door<void(uint64_t player)> Trade{"trading with a player"};
};
