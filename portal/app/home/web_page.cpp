#include "portal/app/home/web_page.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"

namespace portal {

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
    if (link.startsWith("rjbk://")) {
        if (QUrl(link).host().compare("closecbg", Qt::CaseInsensitive) == 0)
            close();
        return false;
    }
    if (!showsWebLink(link))
        return false;
    m_currentUrl = link;
    return true;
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
