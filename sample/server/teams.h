// Who goes together.
#pragma once

#include "sample/server/game_server.h"

namespace sample {

struct Teams {
    static bool AreTogether(Client& one, Client& other); // also one with himself, when he has a team
    static int SizeOf(Client& client);                   // 0 for whoever is alone
};

} // namespace sample
