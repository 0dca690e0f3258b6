// Loads what the user state holds. None of these fails: what can't be loaded keeps its value, and the failure has been
// reported.
#pragma once

#include "portal/app/core/task.h"

namespace portal {

// Phone, password and real-name status of the account; then tells the app that somebody is logged in.
Task<> loadBindInfo();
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
