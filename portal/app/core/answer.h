// The answer to something that somebody waits for. It always comes: when the last copy goes without one, the wait ends
// with an exception, so no waiting step crashes or stays for ever.
#pragma once

#include <QFuture>
#include <QPromise>

#include <memory>
#include <stdexcept>

namespace portal {

// A failure whose text a person can read.
struct Failure : std::runtime_error {
    explicit Failure(const QString& text) : std::runtime_error(text.toStdString()) {}
    QString text() const { return QString::fromUtf8(what()); }
};

template <class T>
class Answer {
public:
    Answer() : m_slot(std::make_shared<Slot>()) {}

    // The first of give() and fail() counts; later ones change nothing.
    void give(T value) const
    {
        if (m_slot->open())
            m_slot->promise.addResult(std::move(value));
        m_slot->close();
    }
    void fail(const QString& why) const
    {
        if (m_slot->open())
            m_slot->promise.setException(std::make_exception_ptr(Failure(why)));
        m_slot->close();
    }
    QFuture<T> future() const { return m_slot->promise.future(); }

private:
    struct Slot {
        QPromise<T> promise;
        bool closed = false;

        Slot() { promise.start(); }
        ~Slot()
        {
            if (open())
                promise.setException(std::make_exception_ptr(Failure("nobody answered")));
            close();
        }
        bool open() const { return !closed; }
        void close()
        {
            if (!std::exchange(closed, true))
                promise.finish();
        }
    };
    std::shared_ptr<Slot> m_slot;
};

} // namespace portal
