// What others see of a role's standing.
#pragma once

#include "sample/server/game_server.h"

#include <cstdint>

namespace sample {

uint16_t WornTitle(Client& client); // 0 for none

} // namespace sample
