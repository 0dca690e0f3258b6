// The way out of an account, and to another one.
#pragma once

#include "portal/app/core/task.h"

#include <functional>

namespace portal {

// Ends the session on this device; no saved account counts as logged in any more.
void logout();

// Asks whether the user wants another account, which takes no log-out, or out. `onSwitch` may be empty.
Task<> showLogoutPrompt(std::function<void()> onSwitch);

} // namespace portal
