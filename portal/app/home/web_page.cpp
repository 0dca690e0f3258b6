#include "portal/app/home/web_page.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"

#include <QDesktopServices>

namespace portal {

std::function<bool(const QString& link)> launchExternal = [](const QString& link) {
    const QUrl url(link);
    const bool isOpened = QDesktopServices::openUrl(url);
    qInfo("%s %s outside", isOpened ? "opened" : "nothing opens",
          qUtf8Printable(url.toString(QUrl::RemoveQuery | QUrl::RemoveUserInfo)));
    return isOpened;
};

QString InAppWebLogic::referer() const
{
    return app().settings.text("tradingShopOrigin");
}

bool InAppWebLogic::onBack()
{
    emit backWanted();
    return true;
}

bool InAppWebLogic::follows(const QString& link)
{
    const QString download = "rjbkdownload://";
    const QUrl url(link);
    const QString scheme = url.scheme();
    if (link.startsWith("rjbk://")) {
        if (url.host().compare("closecbg", Qt::CaseInsensitive) == 0)
            close();
        return false;
    }
    if (link.startsWith(download)) {
        const QString target = link.mid(download.size());
        if (target.startsWith("http://") || target.startsWith("https://"))
            launchExternal(target);
        return false;
    }
    for (const char* own : {"http", "https", "about", "data", "blob"}) // the page's own pieces too
        if (scheme == own) {
            m_currentUrl = link;
            return true;
        }
    if (scheme != "file" && scheme != "qrc" && !scheme.isEmpty()) // programs and documents of this device
        launchExternal(link);
    return false;
}

std::shared_ptr<InAppWebLogic> openWebPageOn(const QStringList& hosts)
{
    for (const auto& entry : router().entries()) {
        const auto page = std::dynamic_pointer_cast<InAppWebLogic>(entry->logic());
        if (page && std::ranges::any_of(hosts, [&](const QString& host) { return page->currentUrl().contains(host); }))
            return page;
    }
    return nullptr;
}

Task<> showWebPage(QString url, bool safeTop)
{
    const QFuture<QVariant> closed =
        router().show("app/home/WebPage.qml", std::make_shared<InAppWebLogic>(url, safeTop))->result();
    co_await closed;
}

} // namespace portal
