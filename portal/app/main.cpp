// tavenport: the portal app in a window.
#include "portal/app/main/capture.h"
#include "portal/app/main/script.h"
#include "portal/app/main/shell.h"
#include "portal/app/views/web_links.h"
#include "portal/launcher/player_host.h"

#include <QApplication>
#include <QCommandLineParser>
#include <QDir>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QLibrary>
#include <QLibraryInfo>
#include <QQuickWindow>
#include <QScreen>
#include <QStandardPaths>
#include <QTranslator>

#include <cstdio>
#include <ctime>

#include <malloc.h>
#include <unistd.h>

using namespace portal;

namespace {

// The engine itself comes with the first page.
template <class Function, class... Values>
void callWebEngine(const char* name, const Values&... values)
{
    static QLibrary library(QCoreApplication::applicationDirPath() + "/libtavenport_web.so");
    if (const auto function = reinterpret_cast<Function*>(library.resolve(name)))
        function(values...);
    else
        qInfo("the web engine has no %s: %s", name, qUtf8Printable(library.errorString()));
}

void bringWebEngine()
{
    static bool isThere = false;
    hasWebEngine = true;
    expectWebPage = [](const QString& url, const QString& referer, bool isDark) {
        callWebEngine<void(const QString&, const QString&, bool)>("expectWebPage", url, referer, isDark);
    };
    joinWebSession = [](QObject* view) {
        isThere = true;
        callWebEngine<void(QObject*)>("joinWebSession", view);
    };
    forgetWebPages = [] {
        if (isThere)
            callWebEngine<void()>("forgetWebPages");
    };
}

Task<> captureAndQuit(Shell& shell, QString folder)
{
    const QString mainScreen = "/main_screen";
    co_await shell.start(mainScreen);
    co_await capturePages(shell, folder);
    QCoreApplication::quit();
}

void describe(QCommandLineParser& words)
{
    words.setApplicationDescription("The portal app in a phone-sized window.");
    words.addHelpOption();
    words.addOption({"host", "Folder with the host application's files.", "folder", "sample/portal"});
    words.addOption({"data", "Folder for the app's own files.", "folder",
                     QStandardPaths::writableLocation(QStandardPaths::AppDataLocation)});
    words.addOption({"route", "Page to open first.", "route", "/home_screen"});
    words.addOption({"capture", "Save a picture of every page, light and dark, and quit.", "folder"});
    words.addOption({"script", "Play the steps of a file (see app/main/script.h), and quit.", "file"});
    words.addOption({"captures", "Where the script's pictures go.", "folder", "."});
}

// Qt's platform ends the program when there is no screen.
void explainEnd(QtMsgType type, const QMessageLogContext&, const QString& text)
{
    std::fprintf(stderr, "%s\n", qUtf8Printable(text));
    if (type != QtFatalMsg)
        return;
    std::fputs("tavenport: there is no screen for its window. Start it on a desktop, set DISPLAY, or draw nowhere with "
               "QT_QPA_PLATFORM=offscreen.\n",
               stderr);
    std::_Exit(1);
}

} // namespace

int main(int argc, char** argv)
{
    QElapsedTimer sinceStart;
    sinceStart.start();
    mallopt(M_ARENA_MAX, 2); // else each of some fifty threads keeps the most that it ever held
    QCoreApplication::setApplicationName("tavenport");
    QCommandLineParser words;
    describe(words);
    const auto asksForHelp = [](const char* word) {
        return word == std::string("--help") || word == std::string("-h");
    };
    if (std::any_of(argv + 1, argv + argc, asksForHelp)) { // needs no screen
        const QCoreApplication program(argc, argv);
        words.showHelp();
    }
    if (geteuid() == 0) // its sandbox refuses to run for root
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    qputenv("QML_DISABLE_DISK_CACHE", "1"); // its pages find the wrong properties after an update, and crash
    if (!qEnvironmentVariableIsSet("QT_MEDIA_BACKEND")) // the other one needs plugins, and dies without them
        qputenv("QT_MEDIA_BACKEND", "ffmpeg");
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts); // the web engine wants both, should it be needed
    QQuickWindow::setGraphicsApi(QSGRendererInterface::OpenGL);
    bringWebEngine();
    const QtMessageHandler usual = qInstallMessageHandler(explainEnd);
    QApplication program(argc, argv);
    qInstallMessageHandler(usual);
    QTranslator chinese; // for Qt's own windows, as the one that chooses pictures
    if (chinese.load("qtbase_zh_CN", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        QCoreApplication::installTranslator(&chinese);
    words.process(program);

    const QString folder = words.value("host");
    if (!QFileInfo(folder).isDir()) {
        qCritical("tavenport: there is no host folder %s; name one with --host", qUtf8Printable(folder));
        return 1;
    }
    const QString data = QDir(words.value("data")).absolutePath(); // pictures from there are known by their whole path
    int code = 0;
    PlayerHost host(folder, data);
    Shell shell(host, data, Deployment::read(folder + "/deployment.json"), allRoutes());
    QObject::connect(
        &shell.window, &QQuickWindow::frameSwapped, &program,
        [&] {
            if (shell.router->top() && sinceStart.isValid()) {
                qInfo("first page after %lld ms, %ld ms of the processor", sinceStart.elapsed(),
                      long(std::clock() * 1000 / CLOCKS_PER_SEC));
                sinceStart.invalidate();
            }
        },
        Qt::QueuedConnection);
    if (QGuiApplication::platformName() != "offscreen") { // a laptop's screen is lower than a phone's
        constexpr int kTitleBar = 40;
        const QSize room = shell.window.screen()->availableSize() - QSize(0, kTitleBar);
        shell.window.resize(shell.window.size().boundedTo(room));
        host.hasUser = !words.isSet("script") && !words.isSet("capture");
    }
    shell.window.show();

    if (const QString pictures = words.value("capture"); !pictures.isEmpty())
        spawn(nullptr, [&] { return captureAndQuit(shell, pictures); });
    else
        spawn(nullptr, [&shell, route = words.value("route")] { return shell.start(route); });
    if (const QString script = words.value("script"); !script.isEmpty())
        spawn(nullptr, [&] { return playScript(shell, script, words.value("captures"), code); });
    program.exec();
    return code;
}
