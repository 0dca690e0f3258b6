// How strong a role is: by its level, and by what it wears. Both change while it plays.
#pragma once

#include "sample/server/game_server.h"

#include <cstdint>

namespace sample {

struct Growth {
    // Counts everything anew and tells it: the values to the client, the new look to those who see the role.
    static void Refresh(Client& client);
    // What the role bears in its bag. Everything where the tables know no levels.
    static int64_t MostWeight(Client& client);
    // May lift the role to its next level.
    static void Gain(Client& client, int64_t experience);
    // The same from prey. Each level that he reaches by nothing else lessens what it teaches, until he rests: a night
    // brings a few.
    static void Hunted(Client& client, int64_t experience);
};

} // namespace sample
