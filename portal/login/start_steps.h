// What the start of the app does about the login.
#pragma once

#include "portal/app/core/task.h"

namespace portal {

// With a restored user: loads the account's bindings when the backend still takes the session. Without one: logs in as
// the older launcher did, where that left its settings. Never fails.
Task<> checkLoginAtStart();
// That, the set-up of this package and the ways to log in, in one go.
Task<> prepareLogin();

} // namespace portal
