#pragma once

#include "portal/api/endpoints/cloud.h"

namespace portal {

// Lets the user choose among the idle devices that can play the game. None when they'd rather wait.
Task<std::optional<CloudDevice>> pickCloudDevice(bool is3D, List<CloudDevice> known);

} // namespace portal
