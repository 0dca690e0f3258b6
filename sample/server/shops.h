// Who sells what in the sample town.
#pragma once

#include "sample/server/game_server.h"

#include <string_view>

namespace sample {

struct Shops {
    // False for a function that has nothing to do with trade.
    static bool Open(Client& client, std::string_view function);
};

} // namespace sample
