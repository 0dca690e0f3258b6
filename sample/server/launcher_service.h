// What a client needs that is its own launcher: the partner's servers, resources that have changed, and the log-in of
// the tools, whose picture always says 2207.
#pragma once

#include "sample/server/web_server.h"

#include <cstdint>
#include <string>

namespace sample {

// `texts` is the file of the game's texts: the area says some of them otherwise.
void ServeLauncher(WebServer& web, uint16_t gamePort, const std::string& texts);

} // namespace sample
