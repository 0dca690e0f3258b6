// Loads what the user state holds. Where nothing else is said none of these fails: what can't be loaded keeps its
// value, and the failure has been reported.
#pragma once

#include "portal/app/core/task.h"

namespace portal {

// Phone, password and real-name status of the account; then tells the app of them.
Task<> loadBindInfo();
// Its two halves, for who can't go on without them: these throw.
Task<> askBindings();
Task<> askRealName();
Task<> loadLoggerConfig();
Task<> loadAppLoggerConfig();
Task<> loadHrefModules();
Task<> loadLatestNotices();
// Asks only until the backend has given some.
Task<> loadSensitiveWords();

// Events of the start.
void reportAppOpen();
void reportThemeMode(bool isDark);

} // namespace portal
