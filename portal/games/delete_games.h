// Taking chosen games off one of the user's lists.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

// Asks the user, then the server; tells how it ended. False when the games stay. Some lists' servers also say by the
// reply's code that it is done.
Task<bool> deleteGames(const Endpoint<Anything>& deletion, List<Num> ids, QString question,
                       std::optional<Num> code = {});

} // namespace portal
