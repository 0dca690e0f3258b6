// The running app: window, QML engine, router and what lives as long as they do. The program and the tests both start
// it.
#pragma once

#include "portal/api/api_client.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"
#include "portal/app/home/open_area_cache.h"
#include "portal/app/home/remote_config.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/pictures.h"
#include "portal/cloud/cloud_devices.h"
#include "portal/login/user_state.h"

#include <QQmlEngine>
#include <QQuickWindow>

namespace portal {

class Shell {
public:
    // What the app reaches the world with. Tests hand in their own.
    struct Outside {
        FetchPicture fetchPicture;
        std::function<std::unique_ptr<Transport>()> transport;
    };
    Shell(HostApp& host, const QString& data, const Deployment& settings, std::span<const Route> routes,
          const Outside& outside = {});
    ~Shell();

    // Reads the host's values and the stored session, then opens `route`.
    Task<> start(QString route);

    AppContext context;
    UserState user;
    ThemeUtil theme;
    RemoteConfig remoteConfig;
    OpenAreaCache openAreas;
    CloudDevices cloudDevices;
    std::unique_ptr<ApiClient> api; // made by start(), once the host's configuration is known
    QQmlEngine engine;
    QQuickWindow window;

private:
    void startApi();

    Outside m_outside;
    std::unique_ptr<QQuickItem> m_stage;

public:
    std::unique_ptr<Router> router;
};

// Every page of the app, feature by feature.
std::span<const Route> allRoutes();

} // namespace portal
