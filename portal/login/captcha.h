// The codes that prove a phone number: the login forms' send button with its countdown. All pages that send codes share
// one minute between two of them.
#pragma once

#include "portal/api/endpoints/account.h"
#include "portal/app/core/clock.h"

#include <QObject>

#include <memory>

namespace portal {

// The last code went out less than 60 seconds ago.
bool isSmsCooldownActive();
void startSmsCooldown();
void endSmsCooldown();

// The forms that show at one time share one of these; when the last of them goes, its minute ends.
class CaptchaViewLogic : public QObject, public std::enable_shared_from_this<CaptchaViewLogic> {
    Q_OBJECT
    Q_PROPERTY(QString label READ label NOTIFY changed)
    Q_PROPERTY(bool counting READ counting NOTIFY changed)
public:
    static std::shared_ptr<CaptchaViewLogic> shared();
    ~CaptchaViewLogic() override;

    QString label() const { return m_label; }
    bool counting() const { return m_counting; }
    Num isNew() const { return m_isNew; } // 1 when the phone that the last code went to has no account yet

    // Does nothing during the minute. `account` may be "".
    void send(const QString& phone, CaptchaPurpose purpose, const QString& account);

signals:
    void changed();
    void sent();

private:
    CaptchaViewLogic();
    Task<> request(QString phone, CaptchaPurpose purpose, QString account);
    void tick();

    QString m_label;
    bool m_counting = false;
    bool m_sending = false;
    Num m_isNew = 0;
    Timer m_ticks;
};

} // namespace portal
