// The picture that greets the user before anything else. It is downloaded during one start and shown at the next.
#pragma once

#include "portal/api/endpoints/app_config.h"

namespace portal {

// What an earlier start stored. None without a picture of its own.
std::optional<SplashData> storedSplash();
// Asks the backend what the next start shall show.
Task<> refreshSplash();

} // namespace portal
