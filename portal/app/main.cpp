// tavenport: the portal app in a window.
#include "portal/app/main/capture.h"
#include "portal/app/main/shell.h"
#include "portal/app/views/native.h"
#include "portal/launcher/player_host.h"

#include <QCommandLineParser>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QGuiApplication>
#include <QStandardPaths>
#include <QtWebEngineQuick>

#include <unistd.h>

using namespace portal;

namespace {

Task<> captureAndQuit(Shell& shell, QString folder)
{
    const QString mainScreen = "/main_screen";
    co_await shell.start(mainScreen);
    co_await capturePages(shell, folder);
    QCoreApplication::quit();
}

} // namespace

int main(int argc, char** argv)
{
    QElapsedTimer sinceStart;
    sinceStart.start();
    if (geteuid() == 0) // its sandbox refuses to run for root
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    QtWebEngineQuick::initialize();
    hasWebEngine = true;
    QGuiApplication program(argc, argv);
    program.setApplicationName("tavenport");
    QCommandLineParser words;
    words.setApplicationDescription("The portal app in a phone-sized window.");
    words.addHelpOption();
    words.addOption({"host", "Folder with the host application's files.", "folder", "sample/portal"});
    words.addOption({"data", "Folder for the app's own files.", "folder",
                     QStandardPaths::writableLocation(QStandardPaths::AppDataLocation)});
    words.addOption({"route", "Page to open first.", "route", "/main_screen"});
    words.addOption({"capture", "Save a picture of every page, light and dark, and quit.", "folder"});
    words.process(program);

    const QString folder = words.value("host");
    if (!QFileInfo(folder).isDir()) {
        qCritical("tavenport: there is no host folder %s; name one with --host", qUtf8Printable(folder));
        return 1;
    }
    PlayerHost host(folder, words.value("data"));
    Shell shell(host, words.value("data"), Deployment::read(folder + "/deployment.json"), allRoutes());
    QObject::connect(
        &shell.window, &QQuickWindow::frameSwapped, &program,
        [&] {
            if (shell.router->top() && sinceStart.isValid()) {
                qInfo("first page after %lld ms", sinceStart.elapsed());
                sinceStart.invalidate();
            }
        },
        Qt::QueuedConnection);
    shell.window.show();

    if (const QString pictures = words.value("capture"); !pictures.isEmpty())
        spawn(nullptr, [&] { return captureAndQuit(shell, pictures); });
    else
        spawn(nullptr, [&shell, route = words.value("route")] { return shell.start(route); });
    return program.exec();
}
