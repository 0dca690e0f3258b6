#include "portal/app/core/tap_wait.h"

namespace portal {

void TapWait::count(int& number, int change)
{
    constexpr int longMs = 700, pauseMs = 200; // between one request and the next
    number += change;
    const bool waits = m_taps > 0 && m_requests > 0;
    if (waits == m_isLong)
        m_turn.stop();
    else if (!m_turn.running())
        m_turn = m_clock.after(waits ? longMs : pauseMs, [this, waits] {
            m_isLong = waits;
            emit changed();
        });
}

void TapWait::cover(QObject* view, bool covers)
{
    if (covers == m_covers.contains(view))
        return;
    if (covers) {
        m_covers.insert(view);
        connect(view, &QObject::destroyed, this, [this](QObject* gone) { cover(gone, false); });
    } else {
        m_covers.remove(view);
        view->disconnect(this);
    }
    emit changed();
}

} // namespace portal
