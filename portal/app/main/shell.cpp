#include "portal/app/main/shell.h"

#include "portal/app/main/gallery.h"
#include "portal/app/views/native.h"

#include <QFont>
#include <QGuiApplication>
#include <QQmlComponent>

namespace portal {

Shell::Shell(HostApp& host, const QString& data, const Deployment& settings, std::span<const Route> routes,
             const FetchPicture& fetch)
    : context(host, data, settings), theme(context)
{
    QGuiApplication::setFont(QFont("Noto Sans CJK SC"));
    registerNative(engine, context, theme, withGalleryPictures(fetch ? fetch : picturesFromNet(data + "/pictures")));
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
    QObject::connect(qApp, &QGuiApplication::applicationStateChanged, &context.clock,
                     [this](Qt::ApplicationState state) {
                         if (state == Qt::ApplicationActive)
                             context.events.post(AppResumedEvent{});
                     });
}

Shell::~Shell()
{
    router.reset();
    m_stage.reset();
}

Task<> Shell::start(QString route)
{
    co_await context.loadHostValues();
    window.setTitle(context.launcher.appName);
    router->open(route);
}

} // namespace portal
