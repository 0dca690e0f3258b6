// Sends the app itself to friends: a link, through the messenger or the clipboard.
#pragma once

#include "portal/app/core/page_logic.h"

namespace portal {

class SharePageLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool showsSlogan READ showsSlogan CONSTANT)
    Q_PROPERTY(bool showsAccount READ showsAccount CONSTANT) // of the publisher in the messenger
    Q_PROPERTY(bool hasMessenger READ hasMessenger CONSTANT)
    Q_PROPERTY(QString copied READ copied NOTIFY copiedChanged) // what the sheet shows of it; "" before
public:
    void onReady() override;

    bool showsSlogan() const;
    bool showsAccount() const;
    bool hasMessenger() const;
    QString copied() const { return m_copied; }

    Q_INVOKABLE void shareToWeChat();
    // With a toast, or for the sheet, which shows what was copied.
    Q_INVOKABLE void copyLink(bool tells);
    Q_INVOKABLE void openMessenger();

signals:
    void copiedChanged();

private:
    Task<> loadConfig();
    Task<> invite();
    QString buildShareUrl(bool forSharing) const;

    QString m_configured; // the operators' own link
    QString m_copied;
};

void showShareSheet();

} // namespace portal
