#include "portal/app/main/shell.h"

#include "portal/account/appeal.h"
#include "portal/api/downloads.h"
#include "portal/api/reports.h"
#include "portal/app/home/start_prompts.h"
#include "portal/app/views/movie_picture.h"
#include "portal/app/views/native.h"
#include "portal/cloud/conflict.h"
#include "portal/gallery/gallery.h"
#include "portal/launcher/start_game.h"
#include "portal/login/saved_accounts.h"
#include "portal/login/start_steps.h"
#include "portal/service/help_pages.h"

#include <QFont>
#include <QGuiApplication>
#include <QQmlComponent>

namespace portal {

Shell::Shell(HostApp& host, const QString& data, const Deployment& settings, std::span<const Route> routes,
             const Outside& outside)
    : context(host, data, settings), theme(context), m_outside(outside)
{
    QGuiApplication::setFont(QFont("Noto Sans CJK SC"));
    registerNative(
        engine, context, theme,
        withGalleryPictures(outside.fetchPicture ? outside.fetchPicture : picturesFromNet(data + "/pictures")));
    static UserState* shown = nullptr; // as in registerNative
    if (!std::exchange(shown, &user))
        qmlRegisterSingletonType<UserState>("portal", 1, 0, "User", [](QQmlEngine*, QJSEngine*) {
            QQmlEngine::setObjectOwnership(shown, QQmlEngine::CppOwnership);
            return shown;
        });
    engine.addImportPath("qrc:/qt/qml");
    window.setTitle(context.launcher.appName);
    window.resize(390, 844);
    QQmlComponent stage(&engine, QUrl("qrc:/qt/qml/portal/app/views/Stage.qml"));
    if (stage.isReady())
        m_stage.reset(qobject_cast<QQuickItem*>(
            stage.createWithInitialProperties({{"parent", QVariant::fromValue(window.contentItem())}})));
    if (!m_stage)
        throw Failure("the window can't be drawn: " + stage.errorString());
    router = std::make_unique<Router>(engine, *m_stage->property("pages").value<QQuickItem*>(), routes);
    showCloudConflict = showCloudHangConflictDialog;
    startAccountAppeal = startAppeal;
    QObject::connect(qApp, &QGuiApplication::applicationStateChanged, &context.clock,
                     [this](Qt::ApplicationState state) {
                         qInfo("didChangeAppLifecycleState--->%d", int(state));
                         if (state == Qt::ApplicationInactive) // only without the focus
                             return;
                         context.inFront = state == Qt::ApplicationActive;
                         if (context.inFront)
                             context.events.post(AppResumedEvent{});
                         else
                             context.events.post(AppLeftEvent{});
                     });
}

// Steps that still wait end now, while everything that they may use is there.
Shell::~Shell()
{
    router->closeAll();
    context.clock.close();
    api.reset();
    for (int round = 0; round < 10; ++round)
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    router.reset();
    m_stage.reset();
    MoviePicture::fetch = nullptr;
}

Task<> Shell::start(QString route)
{
    user.restoreSession();
    loadSavedAccounts();
    co_await context.loadHostValues();
    window.setTitle(context.launcher.appName);
    if (!context.configFault.isEmpty())
        lastDownloadError().detail = context.configFault;
    startApi();
    if (route != "/home_screen") // which does it in its own order
        spawn(nullptr, [] { return prepareLogin(); });
    router->open(route);
}

// The API client knows no view: what it needs of them is filled in here.
void Shell::startApi()
{
    api = std::make_unique<ApiClient>(m_outside.transport ? m_outside.transport() : nullptr);
    if (m_outside.transport)
        api->files = m_outside.transport();
    api->isDark = [this] { return theme.isDarkMode(); };
    api->sessionExpired = tellSessionExpired;
    theme.reportModeChange = [](const QString& represent) {
        ReportDetails details;
        details.represent = represent;
        spawn(nullptr, [details] { return ReportService::sendReport(7, 1, "theme", details); });
    };
    const auto tellUser = [this] { api->userId = user.user ? user.user->userId.value_or(-1) : -1; };
    QObject::connect(&user, &UserState::changed, &context.clock, tellUser);
    tellUser();
}

} // namespace portal
