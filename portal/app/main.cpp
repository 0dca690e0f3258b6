// tavenport: the portal app in a window.
//     tavenport --host FOLDER [--data FOLDER] [--route /main_screen]
#include "portal/app/core/local_host.h"
#include "portal/app/main/shell.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <QStandardPaths>

int main(int argc, char** argv)
{
    QGuiApplication app(argc, argv);
    app.setApplicationName("tavenport");
    QCommandLineParser arguments;
    arguments.addHelpOption();
    arguments.addOption({"host", "Folder with the host application's files.", "folder", "sample/portal"});
    arguments.addOption({"data", "Folder for the app's own files.", "folder",
                         QStandardPaths::writableLocation(QStandardPaths::AppDataLocation)});
    arguments.addOption({"route", "Page to open first.", "route", "/main_screen"});
    arguments.process(app);

    const QString folder = arguments.value("host");
    const QString data = arguments.value("data");
    portal::LocalHost host(folder, data);
    portal::Shell shell(host, data, portal::Deployment::read(folder + "/deployment.json"), portal::allRoutes());
    shell.window.show();
    const QString route = arguments.value("route");
    portal::spawn(nullptr, [&shell, route] { return shell.start(route); });
    return app.exec();
}
