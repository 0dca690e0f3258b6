// Taking chosen games off one of the user's lists.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

// Asks the user, then the server; tells how it ended. False when the games stay.
Task<bool> deleteGames(const Endpoint<Anything>& deletion, List<Num> ids, QString question);

} // namespace portal
