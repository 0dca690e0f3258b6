// What lower rooms ask of stalls. The room of trade fills it in.
#pragma once

#include "game/base/door.h"

#include <cstdint>

struct Stalls {
    // The player's own, to be set up or looked at.
    static inline Door<void()> ShowOwn{"the player's stall"};
    // Asks what another player's stall has, at most once a second unless it is `forced`.
    static inline Door<void(uint64_t owner, bool forced)> Query{"other players' stalls"};
};
