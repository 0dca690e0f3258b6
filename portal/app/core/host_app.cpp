#include "portal/app/core/host_app.h"

#include <QDebug>

namespace portal {

namespace {

// Nobody here keeps a copy of the answer, so that a host which drops it is noticed.
QFuture<QVariant> callHost(HostApp& host, HostChannel channel, const QString& method, const QVariant& argument)
{
    const Answer<QVariant> answer;
    const QFuture<QVariant> future = answer.future();
    host.call(channel, method, argument, answer);
    return future;
}

} // namespace

QFuture<QVariant> NativeBridge::call(const QString& method, const QVariant& argument)
{
    return callHost(m_host, HostChannel::App, method, argument);
}

QFuture<QVariant> NativeBridge::callUtility(const QString& method, const QVariant& argument)
{
    return callHost(m_host, HostChannel::GameUtility, method, argument);
}

QFuture<QVariant> NativeBridge::callOneKey(const QString& method, const QVariant& argument)
{
    return callHost(m_host, HostChannel::OneKeyLogin, method, argument);
}

Task<QVariant> NativeBridge::ask(HostChannel channel, QString method, QVariant argument, QVariant otherwise, int ms)
{
    const Answer<QVariant> answer;
    const Timer limit = m_clock.after(ms, [answer] { answer.fail("no answer in time"); });
    m_host.call(channel, method, argument, answer);
    const QFuture<QVariant> reply = answer.future();
    QVariant result = otherwise;
    try {
        result = co_await reply;
    } catch (const std::exception& error) {
        qInfo("host: \"%s\" failed (%s); going on with the default", qUtf8Printable(method), error.what());
    }
    co_return result;
}

void NativeBridge::addListener(const QString& key, Listener listener)
{
    for (auto& [known, kept] : m_listeners)
        if (known == key) {
            kept = std::move(listener);
            return;
        }
    m_listeners.emplace_back(key, std::move(listener));
}

void NativeBridge::removeListener(const QString& key)
{
    std::erase_if(m_listeners, [&](const auto& entry) { return entry.first == key; });
}

void NativeBridge::attach()
{
    m_host.onCall = [this](const QString& method, const QVariant& arguments) { dispatchHostCall(method, arguments); };
}

void NativeBridge::dispatchHostCall(const QString& method, const QVariant& arguments)
{
    const auto listeners = m_listeners; // a listener may remove itself
    for (const auto& [key, listener] : listeners) {
        try {
            listener(method, arguments);
        } catch (const std::exception& error) {
            qInfo("host call \"%s\": listener %s failed: %s", qUtf8Printable(method), qUtf8Printable(key),
                  error.what());
        }
    }
}

} // namespace portal
