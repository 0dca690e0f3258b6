#include "portal/app/views/web_links.h"

#include <QDebug>
#include <QDesktopServices>
#include <QUrl>

namespace portal {

std::function<bool(const QString& link)> launchExternal = [](const QString& link) {
    const QUrl url(link);
    const bool isOpened = QDesktopServices::openUrl(url);
    qInfo("%s %s outside", isOpened ? "opened" : "nothing opens",
          qUtf8Printable(url.toString(QUrl::RemoveQuery | QUrl::RemoveUserInfo)));
    return isOpened;
};

bool hasWebEngine = false;
std::function<void(const QString& url, const QString& referer, bool isDark)> expectWebPage;
std::function<void(QObject* view)> joinWebSession;
std::function<void()> forgetWebPages;

bool isWebLink(const QString& link)
{
    const QString scheme = QUrl(link).scheme();
    return scheme == "http" || scheme == "https" || scheme == "about" || scheme == "data" || scheme == "blob";
}

bool showsWebLink(const QString& link)
{
    if (isWebLink(link))
        return true;
    const QString download = "rjbkdownload://";
    const QString target = link.startsWith(download) ? link.mid(download.size()) : link;
    const QString scheme = QUrl(target).scheme();
    const bool isDownload = target.size() != link.size();
    const bool isSafe =
        isDownload ? scheme == "http" || scheme == "https" : scheme != "file" && scheme != "qrc" && !scheme.isEmpty();
    if (isSafe)
        launchExternal(target);
    return false;
}

} // namespace portal
