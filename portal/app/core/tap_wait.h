// Whether the user waits: a tap's step runs, and a request has been under way for a while.
#pragma once

#include "portal/app/core/clock.h"

#include <QSet>

namespace portal {

class TapWait : public QObject {
    Q_OBJECT
    Q_PROPERTY(bool shown READ shown NOTIFY changed)
public:
    explicit TapWait(Clock& clock) : m_clock(clock) {}

    void countTap(int change) { count(m_taps, change); }
    void countRequest(int change) { count(m_requests, change); }
    // A view that says by itself that something is under way, or no longer does.
    Q_INVOKABLE void cover(QObject* view, bool covers);

    bool shown() const { return m_isLong && m_covers.isEmpty(); }

signals:
    void changed();

private:
    void count(int& number, int change);

    Clock& m_clock;
    int m_taps = 0, m_requests = 0;
    bool m_isLong = false;
    QSet<QObject*> m_covers;
    Timer m_turn; // to the other state
};

} // namespace portal
