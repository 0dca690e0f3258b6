#include "portal/testing/app_test.h"

#include "portal/app/main/script.h"
#include "portal/launcher/oem_server_list.h"

#include <QAnimationDriver>
#include <QFile>
#include <QGuiApplication>
#include <QMouseEvent>
#include <QVariantAnimation>

namespace portal {

namespace {

// Animations run on the test's clock.
class HeldDriver : public QAnimationDriver {
public:
    qint64 elapsed() const override { return m_now; }
    void moveTo(qint64 now)
    {
        m_now = now;
        advanceAnimation();
    }

private:
    qint64 m_now = 0;
};

HeldDriver& driver()
{
    static HeldDriver* driver = [] {
        auto* made = new HeldDriver;
        made->install();
        // Without a running animation the driver would stop, and start its time anew.
        auto* endless = new QVariantAnimation(qApp);
        endless->setStartValue(0);
        endless->setEndValue(1);
        endless->setLoopCount(-1);
        endless->start();
        return made;
    }();
    return *driver;
}

constexpr int frame = 16; // ms

} // namespace

FakeHost::FakeHost()
    : shown{"test.tavenport", "1.2.3", "45", "测试", {}},
      assets{{"rj.json", "{}"},
             {"soversion.json", R"({"soVerCode": "7", "soVerName": "1.7"})"},
             {"config.xml", "<c><ClientVersion>a;b</ClientVersion></c>"}},
      answers{{"getUuidForDevice", "device"},
              {"getGameInfoId", "13"},
              {"isEmulator", false},
              {"getMacAddress", "mac"},
              {"getLocation", "somewhere"}}
{
}

void FakeHost::call(HostChannel, const QString& method, const QVariant& argument, Answer<QVariant> answer)
{
    calls.emplace_back(method, argument);
    if (silent.contains(method))
        m_waiting.push_back(answer);
    else if (method == "readAssetsFile" && assets.contains(argument.toString()))
        answer.give(assets[argument.toString()]);
    else if (answers.contains(method))
        answer.give(answers[method]);
    else
        answer.fail("no such method");
}

Task<HttpReply> FakeTransport::send(std::shared_ptr<const HttpRequest> request)
{
    m_world->requests.push_back(*request);
    if (m_world->onRequest)
        m_world->onRequest(*request);
    if (const auto found = m_world->late.find(request->number); found != m_world->late.end()) {
        const auto [release, reply] = found->second;
        const QFuture<bool> released = release.future();
        co_await released;
        co_return reply;
    }
    if (m_world->silent.contains(request->path)) {
        const int patience = request->receiveMs;
        co_await app().clock.pause(patience);
        throw HttpError(HttpErrorKind::ReceiveTimeout, "no answer in time");
    }
    if (m_world->endless.contains(request->path.section('?', 0, 0))) {
        const Answer<bool> left;
        request->cancel.onCancel([left] { left.give(true); });
        if (request->progress)
            request->progress(1, -1);
        const QFuture<bool> leaving = left.future();
        co_await leaving;
        throw HttpError(HttpErrorKind::Cancel, request->cancel.reason());
    }
    if (const auto held = m_world->held.find(request->path); held != m_world->held.end() && request->method != "HEAD") {
        const QFuture<bool> released = held->second.future();
        co_await released;
        if (request->cancel.cancelled())
            throw HttpError(HttpErrorKind::Cancel, request->cancel.reason());
    }
    if (const auto refusal = m_world->refusals.find(request->path); refusal != m_world->refusals.end()) {
        HttpError error(HttpErrorKind::BadResponse, "refused");
        error.reply = refusal->second;
        throw error;
    }
    auto found = m_world->replies.find(request->path);
    if (found == m_world->replies.end()) // downloads add the time to their address
        found = m_world->replies.find(request->path.section("?timer=", 0, 0));
    if (found == m_world->replies.end())
        throw HttpError(HttpErrorKind::Connection, "no network for " + request->path);
    HttpReply reply;
    reply.body = found->second;
    reply.headers = m_world->headers[request->path];
    reply.headers.emplace_back("content-length", QByteArray::number(reply.body.size()));
    if (QFile file(request->saveTo); !request->saveTo.isEmpty() && file.open(QFile::WriteOnly))
        file.write(std::exchange(reply.body, {}));
    co_return reply;
}

AppTest::AppTest()
{
    host.shown.documentsPath = data.path() + "/documents";
    driver();
}

AppTest::~AppTest()
{
    stop();
}

void AppTest::start(const QString& route, std::span<const Route> routes)
{
    stop();
    Shell::Outside outside;
    outside.transport = [this] { return std::make_unique<FakeTransport>(backend); };
    outside.fetchPicture = [this](const QUrl& address) {
        const Answer<QByteArray> answer;
        ++picturesAsked[address.toString()];
        answer.give(pictures[address.toString()]);
        return answer.future();
    };
    shell = std::make_unique<Shell>(host, data.path(), settings, routes, outside);
    shell->context.clock.hold(QDateTime(QDate(2024, 5, 1), QTime(12, 0)));
    shell->window.show();
    spawn(nullptr, [this, route] { return shell->start(route); });
    settle();
    advance(300);
}

void AppTest::stop()
{
    if (!shell)
        return;
    settle();
    // The software renderer frees the textures of pictures that are gone with its next frame. Those left to the end
    // count as leaks, which takes longer to look into than most tests.
    shell->router->closeAll();
    settle();
    shell->window.releaseResources();
    shell->window.grabWindow();
    shell.reset();
    settle();
    serverLists() = ServerLists(); // they live as long as the process
}

void AppTest::settle()
{
    for (int i = 0; i < 6; ++i) {
        QCoreApplication::processEvents();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

void AppTest::advance(int ms)
{
    static qint64 now = 0;
    for (int left = ms; left > 0; left -= frame) {
        const int step = std::min(left, frame);
        now += step;
        shell->context.clock.advance(step);
        driver().moveTo(now);
        settle();
    }
}

void AppTest::advanceUntil(const std::function<bool()>& done)
{
    QElapsedTimer patience;
    patience.start();
    while (!done() && patience.elapsed() < 10000)
        advance(frame);
    EXPECT_TRUE(done());
}

QQuickItem* AppTest::find(const QString& name)
{
    return findShown(shell->window, name);
}

QQuickItem* AppTest::item(const QString& name)
{
    if (QQuickItem* const found = find(name))
        return found;
    throw Failure("nothing shown is named " + name);
}

QVariant AppTest::property(const QString& name, const char* property)
{
    return item(name)->property(property);
}

void AppTest::tapAt(const QPointF& place)
{
    drag(place, place);
}

void AppTest::drag(const QPointF& from, const QPointF& to)
{
    const auto send = [&](QEvent::Type type, const QPointF& place, Qt::MouseButtons held) {
        const Qt::MouseButton button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
        QMouseEvent event(type, place, place, button, held, Qt::NoModifier);
        event.setTimestamp(quint64(shell->context.clock.ticks()));
        QCoreApplication::sendEvent(&shell->window, &event);
    };
    send(QEvent::MouseButtonPress, from, Qt::LeftButton);
    for (int i = 1; i <= 10 && from != to; ++i) {
        advance(frame);
        send(QEvent::MouseMove, from + (to - from) * i / 10, Qt::LeftButton);
    }
    send(QEvent::MouseButtonRelease, to, Qt::NoButton);
    settle();
}

void AppTest::tap(const QString& name)
{
    tapAt(bringIntoSight(*item(name)));
}

void AppTest::back()
{
    shell->router->back();
    settle();
    advance(300);
}

void AppTest::waitForPictures()
{
    const std::function<bool(const QQuickItem*)> loading = [&](const QQuickItem* item) {
        constexpr int imageLoading = 2;
        if (!item->isVisible())
            return false;
        if (item->inherits("QQuickImageBase") && item->property("status").toInt() == imageLoading)
            return true;
        const QList<QQuickItem*> children = item->childItems();
        return std::ranges::any_of(children, loading);
    };
    QElapsedTimer patience;
    patience.start();
    do {
        settle();
    } while (loading(shell->window.contentItem()) && patience.elapsed() < 10000);
    EXPECT_FALSE(loading(shell->window.contentItem())) << "a picture didn't load";
}

QImage AppTest::picture(const QString& name)
{
    waitForPictures();
    const QImage shown = shell->window.grabWindow();
    if (const QString folder = qEnvironmentVariable("PORTAL_PICTURES"); !folder.isEmpty())
        shown.save(folder + '/' + name + ".png");
    return shown;
}

QString AppTest::topRoute()
{
    return shell->router->top() ? shell->router->top()->name() : QString();
}

} // namespace portal
