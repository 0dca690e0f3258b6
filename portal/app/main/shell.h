// The running app: window, QML engine, router and what lives as long as they do. The program and the tests both start
// it.
#pragma once

#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/pictures.h"

#include <QQmlEngine>
#include <QQuickWindow>

namespace portal {

class Shell {
public:
    Shell(HostApp& host, const QString& data, const Deployment& settings, std::span<const Route> routes,
          const FetchPicture& fetch = {});
    ~Shell();

    // Reads the host's values, then opens `route`.
    Task<> start(QString route);

    AppContext context;
    ThemeUtil theme;
    QQmlEngine engine;
    QQuickWindow window;

private:
    std::unique_ptr<QQuickItem> m_stage;

public:
    std::unique_ptr<Router> router;
};

// Every page of the app, feature by feature.
std::span<const Route> allRoutes();

} // namespace portal
