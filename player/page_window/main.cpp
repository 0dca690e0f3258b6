// Shows one web page in a frameless window over the game. The game speaks with it over the descriptor 3: a JSON object
// in each line, both ways. It ends with the game.
#include <QApplication>
#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QLocalSocket>
#include <QWebChannel>
#include <QWebEngineHttpRequest>
#include <QWebEnginePage>
#include <QWebEngineProfile>
#include <QWebEngineScript>
#include <QWebEngineScriptCollection>
#include <QWebEngineView>

#include <unistd.h>

namespace {

class Line {
public:
    explicit Line(QLocalSocket& socket) : m_socket(socket) {}
    void Tell(const QJsonObject& event)
    {
        m_socket.write(QJsonDocument(event).toJson(QJsonDocument::Compact) + '\n');
        m_socket.flush();
    }

private:
    QLocalSocket& m_socket;
};

// What pages see as `webBox`. The channel reaches only the page itself, no frame in it.
class WebBox : public QObject {
    Q_OBJECT

public:
    WebBox(Line& line, QWebEnginePage& page) : m_line(line), m_page(page) {}
    Q_INVOKABLE void post(const QString& type, const QString& value)
    {
        m_line.Tell({{"event", "message"}, {"type", type}, {"value", value}, {"from", m_page.url().toString()}});
    }

private:
    Line& m_line;
    QWebEnginePage& m_page;
};

class Page : public QWebEnginePage {
public:
    Page(Line& line, QWebEngineProfile* profile) : QWebEnginePage(profile), m_line(line) {}

protected:
    // Links of other apps are the game's business.
    bool acceptNavigationRequest(const QUrl& address, NavigationType, bool isMainFrame) override
    {
        const QString scheme = address.scheme();
        const bool isOfWeb = scheme == "http" || scheme == "https" || scheme == "about" || scheme == "data";
        if (!isOfWeb && isMainFrame)
            m_line.Tell({{"event", "address"}, {"address", address.toString()}});
        return isOfWeb;
    }
    QWebEnginePage* createWindow(WebWindowType) override { return this; }

private:
    Line& m_line;
};

void InsertScript(QWebEnginePage& page, const QString& source)
{
    QWebEngineScript script;
    script.setSourceCode(source);
    script.setInjectionPoint(QWebEngineScript::DocumentCreation);
    script.setWorldId(QWebEngineScript::MainWorld);
    page.scripts().insert(script);
}

} // namespace

int main(int count, char** words)
{
    constexpr int kGame = 3;
    if (geteuid() == 0) // its sandbox refuses to run for root
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    // On a fine screen Qt would double the places that the game names: in the screen's own pixels.
    qputenv("QT_ENABLE_HIGHDPI_SCALING", "0");
    qunsetenv("QT_SCALE_FACTOR");
    qunsetenv("QT_SCREEN_SCALE_FACTORS");
    // SDL prefers X11 too, also in a Wayland session; and in Wayland no window chooses its place.
    if (qEnvironmentVariableIsSet("DISPLAY") && !qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "xcb;wayland"); // the second where the first can't be reached
    QApplication program(count, words);
    QLocalSocket game;
    if (!game.setSocketDescriptor(kGame)) {
        qCritical("page_window is started by the game");
        return 2;
    }
    QObject::connect(&game, &QLocalSocket::disconnected, &program, &QApplication::quit);
    Line line(game);

    QWebEngineProfile profile; // keeps nothing
    Page page(line, &profile);
    QWebEngineView view;
    view.setPage(&page);
    view.setWindowFlags(Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint | Qt::Tool);
    view.setContextMenuPolicy(Qt::NoContextMenu);

    WebBox box(line, page);
    QWebChannel channel;
    channel.registerObject("webBox", &box);
    page.setWebChannel(&channel);
    QFile channelScript(":/qtwebchannel/qwebchannel.js");
    if (channelScript.open(QIODevice::ReadOnly))
        InsertScript(page, channelScript.readAll());

    bool mayUseCamera = false;
    QObject::connect(&page, &QWebEnginePage::featurePermissionRequested, &program,
                     [&](const QUrl& origin, QWebEnginePage::Feature feature) {
                         const bool isCamera = feature == QWebEnginePage::MediaAudioCapture ||
                                               feature == QWebEnginePage::MediaVideoCapture ||
                                               feature == QWebEnginePage::MediaAudioVideoCapture;
                         page.setFeaturePermission(origin, feature,
                                                   isCamera && mayUseCamera ? QWebEnginePage::PermissionGrantedByUser
                                                                            : QWebEnginePage::PermissionDeniedByUser);
                     });
    QObject::connect(&page, &QWebEnginePage::urlChanged, &program,
                     [&](const QUrl& address) { line.Tell({{"event", "address"}, {"address", address.toString()}}); });
    QObject::connect(&page, &QWebEnginePage::loadProgress, &program, [&](int percent) {
        if (percent < 100) // the end is told below
            line.Tell({{"event", "progress"}, {"value", percent / 100.0}});
    });
    QObject::connect(&page, &QWebEnginePage::loadFinished, &program, [&](bool isGood) {
        line.Tell(isGood ? QJsonObject{{"event", "progress"}, {"value", 1}} : QJsonObject{{"event", "failed"}});
    });

    const auto act = [&](const QJsonObject& order) {
        const QString what = order["do"].toString();
        if (what == "load") {
            QWebEngineHttpRequest request(QUrl(order["address"].toString()));
            const QJsonObject headers = order["headers"].toObject();
            for (const QString& name : headers.keys())
                request.setHeader(name.toUtf8(), headers[name].toString().toUtf8());
            page.load(request);
        } else if (what == "run") {
            page.runJavaScript(order["script"].toString());
        } else if (what == "everywhere") {
            InsertScript(page, order["script"].toString());
        } else if (what == "place") {
            view.setGeometry(order["x"].toInt(), order["y"].toInt(), order["width"].toInt(), order["height"].toInt());
        } else if (what == "show") {
            view.setVisible(order["on"].toBool());
        } else if (what == "camera") {
            mayUseCamera = order["on"].toBool();
        }
    };
    QObject::connect(&game, &QLocalSocket::readyRead, &program, [&] {
        while (game.canReadLine())
            act(QJsonDocument::fromJson(game.readLine()).object());
    });
    line.Tell({{"event", "ready"}});
    return program.exec();
}

#include "main.moc"
