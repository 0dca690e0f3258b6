#include "portal/app/core/screen.h"

#include "portal/app/core/app_context.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>
#include <QGuiApplication>
#include <QWindow>

namespace portal {

namespace {

// A desktop's window stands for the phone: it turns with it.
void turn(bool wide)
{
    for (QWindow* window : QGuiApplication::topLevelWindows())
        if ((window->width() > window->height()) != wide)
            window->resize(window->height(), window->width());
}

QDBusMessage screenSaver(const char* method)
{
    return QDBusMessage::createMethodCall("org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver",
                                          "org.freedesktop.ScreenSaver", method);
}

bool wanted = false;
uint cookie = 0; // of the lock that the desktop gave; 0 without one

void letGo()
{
    QDBusConnection::sessionBus().call(screenSaver("UnInhibit") << std::exchange(cookie, 0u), QDBus::NoBlock);
}

} // namespace

void setLandscape()
{
    qInfo("Android landscape");
    turn(true);
}

void setPortrait()
{
    turn(false);
    qInfo("Android portrait up ");
}

void setKeepScreenOn(bool on)
{
    if (std::exchange(wanted, on) == on || !QDBusConnection::sessionBus().isConnected())
        return;
    if (!on) {
        if (cookie)
            letGo();
        return;
    }
    const auto call = QDBusConnection::sessionBus().asyncCall(screenSaver("Inhibit") << "tavenport"
                                                                                     << "game");
    auto* watcher = new QDBusPendingCallWatcher(call, qApp);
    QObject::connect(watcher, &QDBusPendingCallWatcher::finished, watcher, [watcher] {
        const QDBusPendingReply<uint> reply = *watcher;
        watcher->deleteLater();
        if (reply.isError())
            return;
        cookie = reply.value();
        if (!wanted)
            letGo();
    });
}

void enterLandscapeLoading()
{
    app().gameLoadingOpen = true;
    setLandscape();
    acquireKeepScreenOn();
}

} // namespace portal
