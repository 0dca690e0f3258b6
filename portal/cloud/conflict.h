// A game can't be played here and on a cloud device at once.
#pragma once

#include "portal/app/core/task.h"

#include <functional>

namespace portal {

// Asks what becomes of the device that plays on the server; `stopAndPlay` runs when the game goes on here.
Task<> showCloudHangConflictDialog(std::function<void()> stopAndPlay);

// The main screen shows the cloud devices.
void showCloudPage();

} // namespace portal
