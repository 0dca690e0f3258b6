// The web half of the treasure house: its pictures, the checks before selling, and the page that opens with a ticket.
#pragma once

#include "sample/server/web_server.h"

namespace sample {

// Below "/market". The first who wants to sell is asked to sign; after that everybody has.
void ServeTreasureHouse(WebServer& web);

} // namespace sample
