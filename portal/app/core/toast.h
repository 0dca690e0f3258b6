// The one short message that the window shows over everything.
#pragma once

#include "portal/app/core/clock.h"
#include "portal/app/core/task.h"

namespace portal {

class Toast : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString text READ text NOTIFY changed)
    Q_PROPERTY(bool shown READ shown NOTIFY changed)
    Q_PROPERTY(bool centred READ centred NOTIFY changed)
public:
    explicit Toast(Clock& clock) : m_clock(clock) {}

    // Takes the place of one that still shows.
    void show(const QString& text, bool centred = false, int ms = 2300);

    QString text() const { return m_text; }
    bool shown() const { return m_end.running(); }
    bool centred() const { return m_centred; }

signals:
    void changed();

private:
    Clock& m_clock;
    QString m_text;
    bool m_centred = false;
    Timer m_end;
};

// At the bottom of the screen, or in its middle.
void showToast(const QString& text, bool centred = false);
// Says why a step failed. An expired session has its own dialog and shows nothing here. `words` take the place of the
// general ones, when nothing better is known.
void showErrorToast(const std::exception& error, bool centred = false, const QString& words = {});
void showErrorToast(const std::exception_ptr& error, bool centred = false);

// Runs what a tap began, and tells when it fails: nobody taps for nothing. Page controllers have spawnOnce().
Task<> runTap(std::function<Task<>()> step, QString words);
template <class Step>
void spawnTap(std::shared_ptr<void> owner, Step step, const QString& words = {})
{
    spawn(std::move(owner), [step, words] { return runTap(step, words); });
}

} // namespace portal
