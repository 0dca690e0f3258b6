// Asks players without a registered real name for it, as the law wants it before a game.
#pragma once

#include "portal/app/core/task.h"

#include <functional>

namespace portal {

// Asks the backend about a name that isn't proved as far as this app knows; it may be by now. Throws when nothing is
// known and nobody answers.
Task<> refreshRealName();

// True when it asked. "立即实名" runs `authenticate`; without one it opens the form.
Task<bool> showRealNameAuthDialogIfNeeded(std::function<void()> authenticate = {});
// The same once after a login that wants it.
Task<> showRealNamePromptOnce(std::function<void()> authenticate = {});

} // namespace portal
