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

    // A tap's step begins where the user is. That place is what its end is told with.
    const void* beginTap();
    void endTap(const void* place);
    void countRequest(int change);
    // The user is elsewhere now. What he tapped before shows no sign until he comes back.
    void goTo(const void* place);
    // A view that says by itself that something is under way, or no longer does.
    Q_INVOKABLE void cover(QObject* view, bool covers);

    bool shown() const { return m_isLong && m_covers.isEmpty(); }

signals:
    void changed();

private:
    void update();

    Clock& m_clock;
    const void* m_place = nullptr;
    std::vector<const void*> m_taps; // the places of those under way
    int m_requests = 0;
    bool m_isLong = false;
    QSet<QObject*> m_covers;
    Timer m_turn; // to the other state
};

} // namespace portal
