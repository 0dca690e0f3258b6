#include "portal/login/guest_login.h"

#include "portal/api/identity.h"
#include "portal/app/core/app_context.h"
#include "portal/login/album.h"

#include <QRandomGenerator>

namespace portal {
namespace {

QString randomText(int count, QLatin1StringView alphabet = QLatin1StringView("0123456789"))
{
    QString text;
    while (text.size() < count)
        text += alphabet[QRandomGenerator::system()->bounded(int(alphabet.size()))];
    return text;
}

} // namespace

QString randomAccountName()
{
    constexpr double start = 152'220'000; // seconds
    constexpr int range = 2'000'000;
    const qint64 minute = qint64((double(unixtime()) / 1000 - start) / 60);
    return "rj" + QString::number(minute % range) + randomText(3);
}

QString randomGuestPassword()
{
    return randomText(4) + randomText(2, QLatin1StringView("qwertyuiopasdfghjklzxcvbnm"));
}

QString GuestLoginLogic::appIcon() const
{
    const AppConfig& config = app().config;
    return config.isQwyMulti() ? "qwy_icon" : config.isKwzMulti() ? "kwz_multi_icon" : "";
}

bool GuestLoginLogic::hasGap() const
{
    return !app().config.isCommon();
}

void GuestLoginLogic::renew()
{
    if (busy()) // the album gets a picture of what is shown then
        return;
    m_account = randomAccountName();
    m_password = randomGuestPassword();
    emit changed();
}

void GuestLoginLogic::enter(QQuickItem* shown)
{
    submit([this, item = QPointer(shown)] { return makeAccount(item); });
}

Task<> GuestLoginLogic::makeAccount(QPointer<QQuickItem> shown)
{
    LoginDone done;
    done.type = LoginType::Password;
    done.isRegister = true;
    const QString name = m_account;
    const QString password = m_password;
    done.password = password;
    done.entity = co_await registerAccount(name, password, password);
    const bool isDone = co_await finishLogin(done);
    if (!isDone)
        throw Failure("the backend named no user");
    if (shown) {
        const QByteArray picture = co_await capture(shown);
        if (!picture.isEmpty())
            co_await saveToAlbum(picture, name);
    }
    if (!closed())
        returnTo(m_sourceScreen);
}

void showGuestLogin(const QString& sourceScreen)
{
    ShowOptions options;
    options.kind = PageKind::Dialog;
    options.dismissable = false;
    router().show("login/GuestLoginDialog.qml", std::make_shared<GuestLoginLogic>(sourceScreen), options);
}

} // namespace portal
