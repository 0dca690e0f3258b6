// A web address over the whole screen: the trading shop, or a payment. Each link that the page follows either stays
// there, goes to another app, or is a message to this one.
#pragma once

#include "portal/app/core/page_logic.h"
#include "portal/app/views/web_links.h"

namespace portal {

class InAppWebLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString url MEMBER m_url CONSTANT)
    Q_PROPERTY(QString referer READ referer CONSTANT)
    Q_PROPERTY(bool safeTop MEMBER m_isSafe CONSTANT) // the content begins below the status bar
public:
    InAppWebLogic(const QString& url, bool safeTop) : m_url(url), m_isSafe(safeTop), m_currentUrl(url) {}
    bool onBack() override;

    QString currentUrl() const { return m_currentUrl; } // of what it shows now
    QString referer() const;
    // Whether the web view shows the link. What it doesn't show has been dealt with.
    Q_INVOKABLE bool follows(const QString& link);

signals:
    void backWanted(); // the view goes back, or closes the page on its first address

private:
    const QString m_url;
    const bool m_isSafe;
    QString m_currentUrl;
};

// Ends when the page is closed.
Task<> showWebPage(QString url, bool safeTop);
// The open page whose address names one of the hosts, or none.
std::shared_ptr<InAppWebLogic> openWebPageOn(const QStringList& hosts);

} // namespace portal
