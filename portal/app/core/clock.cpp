/*
 * Runs all timers and pauses on a single QTimer, which arm() sets to the earliest due time and
 * whose timeout calls ring(). ring() runs what is due, drops what is over and arms again. The
 * clock keeps only weak pointers to timers, so their owners decide how long they live, but it owns
 * the answers of the pauses. While time is held the QTimer rests, and advance() calls ring()
 * instead.
 */
#include "portal/app/core/clock.h"

#include <algorithm>
#include <limits>

namespace portal {

bool Timer::running() const
{
    return m_entry && !m_entry->over;
}

void Timer::stop()
{
    // This copy lets go of the entry, and the flag tells the other copies and ring() that it is
    // over.
    if (const auto entry = std::exchange(m_entry, nullptr))
        entry->over = true;
}

Clock::Clock()
{
    m_steady.start();
    m_next.setSingleShot(true);
    m_next.setTimerType(Qt::PreciseTimer);
    connect(&m_next, &QTimer::timeout, this, &Clock::ring);
}

Clock::~Clock() = default;

qint64 Clock::ticks() const
{
    return m_held ? m_heldTicks : m_steady.elapsed();
}

QDateTime Clock::now() const
{
    return m_held ? m_held->addMSecs(m_heldTicks) : QDateTime::currentDateTime();
}

Timer Clock::start(int ms, int interval, std::function<void()> step)
{
    Timer timer;
    // The returned Timer is the entry's only owner. A caller who drops it ends the timer before it
    // rings.
    timer.m_entry = std::make_shared<Timer::Entry>(Timer::Entry{ticks() + std::max(0, ms), interval, false, step});
    m_timers.push_back(timer.m_entry);
    arm();
    return timer;
}

Timer Clock::after(int ms, std::function<void()> step)
{
    return start(ms, 0, std::move(step));
}

Timer Clock::every(int ms, std::function<void()> step)
{
    // At least 1, because an interval of 0 means ringing once.
    return start(ms, std::max(1, ms), std::move(step));
}

QFuture<bool> Clock::pause(int ms)
{
    const Answer<bool> done;
    // `done` is the last copy of its answer and goes at this return, so the wait fails at once and
    // doesn't hang.
    if (m_closed)
        return done.future();
    m_pauses.emplace_back(ticks() + std::max(0, ms), done);
    arm();
    return done.future();
}

void Clock::close()
{
    // Set first, so that code woken by the failing pauses can't queue a new one or arm the QTimer.
    m_closed = true;
    m_next.stop();
    m_timers.clear();
    m_pauses.clear();
}

void Clock::ring()
{
    // Steps start and stop timers, so the walk is over a copy.
    const qint64 now = ticks();
    std::vector<std::shared_ptr<Timer::Entry>> due;
    for (const auto& weak : m_timers)
        if (const auto entry = weak.lock(); entry && !entry->over && entry->due <= now)
            due.push_back(entry);
    // Steps run in order of their due time, and those due together in the order they were started.
    std::ranges::stable_sort(due, {}, &Timer::Entry::due);
    for (const auto& entry : due) {
        if (entry->over || entry.use_count() == 1) // stopped by an earlier step
            continue;
        // State is brought up to date before the step runs, so the step sees a one-time timer as
        // no longer running, and its own stop() isn't overwritten.
        entry->over = entry->interval == 0;
        entry->due += entry->interval;
        // With interval 100, due at 1000 and woken at 1350, the next ring is at 1450, not at 1100.
        if (entry->due <= now && !m_held) // after a long sleep the missed rings aren't made up for
            entry->due = now + entry->interval;
        entry->step();
    }
    std::vector<Answer<bool>> ended;
    // Ended pauses leave the list before they are answered, since an answer may resume code that
    // adds a new pause.
    std::erase_if(m_pauses, [&](const auto& pause) {
        const bool over = pause.first <= now;
        if (over)
            ended.push_back(pause.second);
        return over;
    });
    for (const Answer<bool>& pause : ended)
        pause.give(true);
    std::erase_if(m_timers, [](const auto& weak) { return weak.expired() || weak.lock()->over; });
    arm();
}

void Clock::arm()
{
    if (m_held || m_closed)
        return;
    qint64 next = std::numeric_limits<qint64>::max();
    for (const auto& weak : m_timers)
        if (const auto entry = weak.lock(); entry && !entry->over)
            next = std::min(next, entry->due);
    for (const auto& pause : m_pauses)
        next = std::min(next, pause.first);
    // An overdue entry gives a wait of 0. One further off than an int can hold wakes the clock
    // early; ring() then finds nothing due and arms again.
    if (next == std::numeric_limits<qint64>::max())
        m_next.stop();
    else
        m_next.start(int(std::clamp<qint64>(next - ticks(), 0, std::numeric_limits<int>::max())));
}

void Clock::hold(const QDateTime& now)
{
    m_heldTicks = ticks();
    // The ticks run on from where they were, so they are subtracted here for now() to add back: at
    // tick 500, a held 12:00:00 is stored as 11:59:59.5.
    m_held = now.addMSecs(-m_heldTicks);
    m_next.stop();
}

void Clock::advance(int ms)
{
    const qint64 end = m_heldTicks + ms;
    // Needs hold() first. Time jumps from one due moment to the next, so from tick 0 advance(250)
    // rings an every(100) timer at 100 and 200 and ends at 250. Timers started on the way can ring
    // too.
    while (true) {
        qint64 next = end;
        for (const auto& weak : m_timers)
            if (const auto entry = weak.lock(); entry && !entry->over)
                next = std::min(next, entry->due);
        for (const auto& pause : m_pauses)
            next = std::min(next, pause.first);
        m_heldTicks = std::max(m_heldTicks, next);
        ring();
        if (next >= end)
            return;
    }
}

} // namespace portal
