// What lower rooms ask of the treasure house. The room of trade fills it in.
#pragma once

#include "game/base/door.h"

struct TreasureHouse {
    // Closes its window, or opens it by the whole road: the player has told his real name, and the market is open.
    static inline Door<void()> Toggle{"the treasure house"};
};
