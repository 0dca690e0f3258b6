// The application around the portal: the phone's side.
#pragma once

#include "portal/app/core/answer.h"
#include "portal/app/core/clock.h"
#include "portal/app/core/task.h"

#include <QVariant>

namespace portal {

enum class HostChannel { App, GameUtility, OneKeyLogin };

struct PackageInfo {
    QString packageName, version, buildNumber, displayName;
    QString documentsPath; // the app's documents folder
};

class HostApp {
public:
    virtual ~HostApp() = default;
    virtual PackageInfo package() const = 0;
    // Answers once, now or later. Dropping `answer` tells the caller that there is none.
    virtual void call(HostChannel channel, const QString& method, const QVariant& argument,
                      Answer<QVariant> answer) = 0;
    // Whether the user has a game open beside this app. Phones put it to sleep when he comes back.
    virtual bool isGameOpen() const { return false; }

    // Set by NativeBridge::attach: hears the host's own calls.
    std::function<void(const QString& method, const QVariant& arguments)> onCall;
};

// The portal's end of both channels.
class NativeBridge {
public:
    using Listener = std::function<void(const QString& method, const QVariant& arguments)>;

    NativeBridge(HostApp& host, Clock& clock) : m_host(host), m_clock(clock) {}

    // `co_await bridge.call("initWechat", appId)`. Throws a Failure when the host has no such method or fails.
    QFuture<QVariant> call(const QString& method, const QVariant& argument = {});
    QFuture<QVariant> callUtility(const QString& method, const QVariant& argument = {});
    QFuture<QVariant> callOneKey(const QString& method, const QVariant& argument = {}); // the carrier's login
    // For the start: waits at most `ms` and answers `otherwise` in place of a failure, which is logged.
    Task<QVariant> ask(HostChannel channel, QString method, QVariant argument, QVariant otherwise, int ms);

    // Every listener hears every call of the host. One for each key; a later one takes its place.
    void addListener(const QString& key, Listener listener);
    void removeListener(const QString& key);
    void attach();

    bool isGameOpen() const { return m_host.isGameOpen(); }

private:
    void dispatchHostCall(const QString& method, const QVariant& arguments);

    HostApp& m_host;
    Clock& m_clock;
    std::vector<std::pair<QString, Listener>> m_listeners;
};

} // namespace portal
