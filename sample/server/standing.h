// What others see of a role's standing.
#pragma once

#include "sample/server/game_server.h"

#include <cstdint>

namespace sample {

uint16_t WornTitle(Client& client); // 0 for none

// What achievements are made of.
struct Deeds {
    static void Met(Client& client, uint16_t person);
    static void Killed(Client& client, uint16_t monster);
};

} // namespace sample
