#include "portal/testing/backend.h"

#include <QElapsedTimer>

namespace portal {
namespace {

Deployment settingsFor(const sample::WebServer& server)
{
    Deployment settings = Deployment::read("sample/portal/deployment.json");
    const QString address = QString::fromStdString(server.Address());
    for (const char* name : {"reportHost", "gameLogHost", "gameServerHost", "counterHost"})
        settings.set(name, address);
    for (const char* name : {"apiBase", "qwyApiBase", "fallbackApiBase"})
        settings.set(name, address + "/api");
    return settings;
}

QStringList logged;
QtMessageHandler loudHandler = nullptr;

void keepLog(QtMsgType type, const QMessageLogContext& where, const QString& text)
{
    logged += text;
    loudHandler(type, where, text);
}

AppContext& configured(AppContext& context, const sample::WebServer& server)
{
    context.config.cloudApiPath = QString::fromStdString(server.Address()) + "/cloud";
    context.globals.version = "1.2.3";
    context.globals.packageName = "test.tavenport";
    context.globals.deviceId = "device";
    context.host.subAgentId = "1001";
    return context;
}

} // namespace

BackendTest::BackendTest()
    : backend(std::make_shared<sample::PortalBackend>("sample/portal", server.Address())),
      context(host, data.path(), settingsFor(server)), client((configured(context, server), nullptr))
{
    sample::ServePortal(server, backend);
    logged.clear();
    if (const QtMessageHandler before = qInstallMessageHandler(keepLog); before != keepLog)
        loudHandler = before;
}

void BackendTest::waitFor(const std::function<bool()>& condition)
{
    QElapsedTimer patience;
    patience.start();
    while (!condition() && patience.elapsed() < 20000)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 100);
    EXPECT_TRUE(condition()) << "nothing came of it in 20 seconds";
}

QString BackendTest::log() const
{
    return logged.join('\n');
}

} // namespace portal
