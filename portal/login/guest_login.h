// An account in one tap: made-up name and password, kept as a picture in the phone's album.
#pragma once

#include "portal/login/login_form.h"

namespace portal {

class GuestLoginLogic : public LoginFormLogic {
    Q_OBJECT
    Q_PROPERTY(QString account READ account NOTIFY changed)
    Q_PROPERTY(QString password READ password NOTIFY changed)
    Q_PROPERTY(QString appIcon READ appIcon CONSTANT)
    Q_PROPERTY(bool hasGap READ hasGap CONSTANT)
public:
    explicit GuestLoginLogic(const QString& sourceScreen) : m_sourceScreen(sourceScreen) {}
    void onInit() override { renew(); }

    QString account() const { return m_account; }
    QString password() const { return m_password; }
    QString appIcon() const;
    bool hasGap() const;

    Q_INVOKABLE void renew();
    // Logs in. `shown` is what the album keeps.
    Q_INVOKABLE void enter(QQuickItem* shown);

signals:
    void changed();

private:
    Task<> makeAccount(QPointer<QQuickItem> shown);

    const QString m_sourceScreen;
    QString m_account;
    QString m_password;
};

void showGuestLogin(const QString& sourceScreen);

// "rj", the minute, three digits.
QString randomAccountName();
// Four digits, two letters.
QString randomGuestPassword();

} // namespace portal
