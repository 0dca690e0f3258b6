// The send button of a page that proves a phone by a code: its label, and the minute until the next code.
#pragma once

#include "portal/app/core/clock.h"

#include <QObject>

namespace portal {

class SmsCode : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString label READ label NOTIFY changed)
    Q_PROPERTY(bool ready READ ready NOTIFY changed) // a code may be asked for
public:
    // Most pages share one minute between two codes.
    enum Minute { Shared, Own };
    SmsCode(const QString& label, const QString& labelAgain, Minute minute = Shared);

    QString label() const { return m_label; }
    bool ready() const;

    // A code is on its way: counts down, then offers another one.
    void begin();
    void offerAgain();

signals:
    void changed();

private:
    void tick();

    QString m_label;
    const QString m_labelAgain;
    const Minute m_minute;
    qint64 m_begun = 0; // clock ticks
    Timer m_ticks;
};

} // namespace portal
