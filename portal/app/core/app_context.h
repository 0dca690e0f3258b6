// Everything that lives as long as the app, in one place. `app()` finds it from anywhere.
#pragma once

#include "portal/app/core/app_config.h"
#include "portal/app/core/clock.h"
#include "portal/app/core/deployment.h"
#include "portal/app/core/events.h"
#include "portal/app/core/host_app.h"
#include "portal/app/core/prefs.h"
#include "portal/app/core/tap_wait.h"
#include "portal/app/core/task.h"
#include "portal/app/core/toast.h"

namespace portal {

class AppContext {
public:
    // `data` is the folder where the preferences lie. The host outlives the context.
    AppContext(HostApp& host, const QString& data, const Deployment& settings);
    ~AppContext();

    // Asks the host for device, package and configuration. A failed or silent host costs a log line and a default.
    Task<> loadHostValues();

    Deployment settings;
    Clock clock;
    Prefs prefs;
    EventBus events;
    NativeBridge bridge;
    AppConfig config;
    HostConfig host;
    QString configFault; // why config.xml couldn't be read
    GlobalDef globals;
    AppInfoConfig info;
    LauncherContext launcher;
    Toast toast;
    TapWait waiting;

    // The login fills this in: whether a user is logged in now.
    std::function<bool()> isLoggedIn = [] { return false; };
    // The API client fills this in: what to tell the user of a failed call, or none to stay silent. `otherwise` does
    // for failures that say nothing themselves.
    std::function<std::optional<QString>(const std::exception&, const QString& otherwise)> describeError;

    // The main screen fills these in while it is open: its tabs, and how to move to one.
    std::vector<MainTabKind> mainTabs;
    std::function<void(int index)> showMainTab;
    std::optional<int> playGamesPage; // that the games tab shall begin with, when it wasn't open yet
    bool startPromptsDue = false;     // the start page is through, and the main screen hasn't asked yet

    bool inFront = true;          // the app is on the screen
    bool gameLoadingOpen = false; // the screen of a starting game; there is only one
    // In clock ticks: the last accepted tap of all throttled buttons, and of those that start a game; when the last
    // code went out to a phone.
    std::optional<qint64> lastTap, lastStart, lastCode;

private:
    HostApp& m_host;
};

AppContext& app();
bool hasApp();

} // namespace portal
