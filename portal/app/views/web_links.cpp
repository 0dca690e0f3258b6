#include "portal/app/views/web_links.h"

#include <QDebug>
#include <QDesktopServices>

namespace portal {

std::function<bool(const QUrl& link)> openOutside = QDesktopServices::openUrl;

bool launchExternal(const QString& link, LinkTo to)
{
    const QUrl url(link.trimmed());
    const QString scheme = url.scheme();
    const bool isWeb = scheme == "http" || scheme == "https";
    const bool isLocal = scheme.isEmpty() || scheme == "file" || scheme == "qrc" || scheme == "content";
    const bool isOpened = (isWeb || (to == LinkTo::Apps && !isLocal)) && openOutside(url);
    qInfo("%s %s outside", isOpened ? "opened" : "nothing opens",
          qUtf8Printable(url.toString(QUrl::RemoveQuery | QUrl::RemoveUserInfo)));
    return isOpened;
}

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
    if (link.startsWith(download))
        launchExternal(link.mid(download.size()));
    else
        launchExternal(link, LinkTo::Apps);
    return false;
}

} // namespace portal
