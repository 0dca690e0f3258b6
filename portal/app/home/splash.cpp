#include "portal/app/home/splash.h"

#include "portal/api/downloads.h"
#include "portal/app/core/app_context.h"

#include <QFile>
#include <QImageReader>

namespace portal {
namespace {

constexpr auto key = "RJ_SPLASH_DATA_KEY";

std::optional<SplashData> readStored()
{
    const QString text = app().prefs.getString(key);
    if (text.isEmpty())
        return std::nullopt;
    try {
        return fromJsonText<SplashData>(text.toUtf8());
    } catch (const std::exception& error) {
        qInfo("the stored splash can't be read: %s", error.what());
        return std::nullopt;
    }
}

void store(const SplashData& splash)
{
    app().prefs.setString(key, QString::fromUtf8(toJsonText(splash)));
}

// In the address's own format. Until the new picture is complete the old one stays there.
QString pictureFile(const SplashData& splash)
{
    const QString address = splash.url.value_or("").section('?', 0, 0);
    const qsizetype dot = address.lastIndexOf('.');
    const QString ending = dot > address.lastIndexOf('/') ? address.mid(dot) : QString();
    return app().globals.localPath("/veltorImgCache/splash" + ending);
}

} // namespace

std::optional<SplashData> storedSplash()
{
    const auto splash = readStored();
    // A server's error page may have come in the picture's place.
    const bool isPicture = splash && QImageReader(splash->localFilePath.value_or("")).canRead();
    return isPicture ? splash : std::nullopt;
}

Task<> refreshSplash()
{
    const auto reply = co_await api(ep::queryModuleHrefSplash);
    if (!reply.entity)
        co_return;
    SplashData next = *reply.entity;
    const auto known = readStored();
    const QString knownFile = known ? known->localFilePath.value_or("") : QString();
    if (next.haveSplash == false) {
        if (!knownFile.isEmpty())
            QFile::remove(knownFile);
        if (known)
            app().prefs.setString(key, "");
        co_return;
    }
    if (storedSplash() && known->md5 == next.md5) {
        SplashData same = *known;
        same.seconds = next.seconds;
        same.isSkip = next.isSkip;
        store(same);
        co_return;
    }
    if (next.url.value_or("").isEmpty())
        co_return;
    const QString path = pictureFile(next);
    const QString address = *next.url;
    const bool isThere = co_await FileDownloader::download(address, path);
    if (!isThere)
        co_return;
    if (knownFile != path && !knownFile.isEmpty())
        QFile::remove(knownFile);
    next.localFilePath = path;
    store(next);
}

} // namespace portal
