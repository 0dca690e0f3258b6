#include "portal/app/core/tap_wait.h"

namespace portal {

const void* TapWait::beginTap()
{
    m_taps.push_back(m_place);
    update();
    return m_place;
}

void TapWait::endTap(const void* place)
{
    if (const auto tap = std::ranges::find(m_taps, place); tap != m_taps.end())
        m_taps.erase(tap);
    update();
}

void TapWait::countRequest(int change)
{
    m_requests += change;
    update();
}

void TapWait::goTo(const void* place)
{
    if (std::exchange(m_place, place) != place)
        update();
}

void TapWait::update()
{
    constexpr int longMs = 700, pauseMs = 200; // between one request and the next
    const bool waits = m_requests > 0 && std::ranges::find(m_taps, m_place) != m_taps.end();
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
