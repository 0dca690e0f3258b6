// Who goes together.
#pragma once

#include "sample/server/game_server.h"

namespace sample {

struct Teams {
    static int SizeOf(Client& client); // 0 for whoever is alone
};

} // namespace sample
