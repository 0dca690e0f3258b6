// The portal's only clock: the time of day, a steady time, and every timer. Tests hold it and move it by hand.
#pragma once

#include "portal/app/core/answer.h"

#include <QDateTime>
#include <QElapsedTimer>
#include <QTimer>

#include <functional>
#include <vector>

namespace portal {

class Clock;

// Copies are one timer: it rings until one of them stops it or the last one goes.
class [[nodiscard]] Timer {
public:
    bool running() const;
    void stop();

private:
    friend class Clock;
    struct Entry {
        qint64 due = 0;
        int interval = 0;  // 0: rings once
        bool over = false; // rang its last time, or was stopped
        std::function<void()> step;
    };
    std::shared_ptr<Entry> m_entry;
};

class Clock : public QObject {
    Q_OBJECT
public:
    Clock();
    ~Clock() override;

    // Steady milliseconds: a changed system time doesn't move them.
    qint64 ticks() const;
    QDateTime now() const;

    Timer after(int ms, std::function<void()> step);
    Timer every(int ms, std::function<void()> step);
    // Waits: `co_await clock.pause(800)`.
    QFuture<bool> pause(int ms);
    // The app ends: no timer rings any more, and every pause fails at once.
    void close();
    bool isClosed() const { return m_closed; }

    // For tests: time stands still at `now` and moves only by advance(), which rings what falls due on the way.
    void hold(const QDateTime& now);
    void advance(int ms);

private:
    void ring();
    void arm();
    Timer start(int ms, int interval, std::function<void()> step);

    QElapsedTimer m_steady;
    QTimer m_next;
    std::optional<QDateTime> m_held; // the time of day at m_heldTicks == 0
    qint64 m_heldTicks = 0;
    bool m_closed = false;
    std::vector<std::weak_ptr<Timer::Entry>> m_timers;
    std::vector<std::pair<qint64, Answer<bool>>> m_pauses;
};

} // namespace portal
