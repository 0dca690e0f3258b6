// Runs the whole portal without a screen: a host and a network that answer from the test, time that the test moves.
//     tap("title/back"), advance(300), EXPECT_EQ(text("title"), "设置")
#pragma once

#include "portal/app/main/shell.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <set>

namespace portal {

class FakeHost : public HostApp {
public:
    FakeHost();
    PackageInfo package() const override { return shown; }
    void call(HostChannel channel, const QString& method, const QVariant& argument, Answer<QVariant> answer) override;
    bool isGameOpen() const override { return hasOpenGame; }

    bool hasOpenGame = false;
    PackageInfo shown;
    std::map<QString, QVariant> assets;  // file name -> text
    std::map<QString, QVariant> answers; // method -> value; others fail
    std::set<QString> silent;            // methods that never answer
    std::vector<std::pair<QString, QVariant>> calls;

private:
    std::vector<Answer<QVariant>> m_waiting;
};

// Answers requests by path, and keeps them.
class FakeTransport : public Transport {
public:
    struct World {
        std::map<QString, QByteArray> replies; // path -> JSON; others can't connect
        std::map<QString, HttpHeaders> headers;
        std::map<QString, HttpReply> refusals; // path -> a reply whose status is an error
        std::set<QString> endless;             // these begin to answer, and go on until they are cancelled
        std::set<QString> silent;              // these never answer, and whoever asked loses patience
        std::map<QString, Answer<bool>> held;  // replies that come when the test gives an answer
        std::map<quint64, std::pair<Answer<bool>, HttpReply>> late; // the same by a request's number
        std::vector<HttpRequest> requests;
        std::function<void(const HttpRequest&)> onRequest; // may still change the reply
    };
    explicit FakeTransport(std::shared_ptr<World> world) : m_world(std::move(world)) {}
    Task<HttpReply> send(std::shared_ptr<const HttpRequest> request) override;

private:
    std::shared_ptr<World> m_world;
};

class AppTest : public testing::Test {
public:
    AppTest();
    ~AppTest() override;

    // Starts the app at `route`. Called again it is killed first, and finds its files as they were.
    void start(const QString& route, std::span<const Route> routes = allRoutes());
    void stop();

    // Lets everything happen that needs no time.
    void settle();
    // Moves the clock, and with it timers, transitions and animations.
    void advance(int ms);
    // Moves the clock until other threads have done their part. Fails the test when that takes seconds.
    void advanceUntil(const std::function<bool()>& done);

    // The first visible item with that object name, topmost page first. Ends the test when there is none.
    QQuickItem* item(const QString& name);
    QQuickItem* find(const QString& name);
    QString text(const QString& name) { return property(name, "text").toString(); }
    QVariant property(const QString& name, const char* property);

    void tap(const QString& name);
    void tapAt(const QPointF& place);
    void drag(const QPointF& from, const QPointF& to);
    void back();

    // The picture of the window; saved as a PNG when PORTAL_PICTURES names a folder.
    QImage picture(const QString& name);

    // Pictures are decoded on other threads.
    void waitForPictures();

    QString topRoute();
    QString toast() { return shell->context.toast.shown() ? shell->context.toast.text() : QString(); }

    QTemporaryDir data;
    FakeHost host;
    Deployment settings;
    std::map<QString, QByteArray> pictures; // address -> file
    std::map<QString, int> picturesAsked;   // address -> how often
    std::shared_ptr<FakeTransport::World> backend = std::make_shared<FakeTransport::World>();
    std::unique_ptr<Shell> shell;
};

} // namespace portal
