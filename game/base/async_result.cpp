#include "game/base/async_result.h"

#include "game/base/debug.h"

#include "common/stop.h"

#include <chrono>

std::string ErrorText(const std::exception_ptr& error)
{
    if (!error)
        return {};
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& known) {
        return known.what();
    } catch (...) {
        return "unknown error!";
    }
}

bool IAsyncResult::IsCancelled() const
{
    const std::lock_guard guard(m_lock);
    return m_cancelled;
}

std::exception_ptr IAsyncResult::Exception() const
{
    const std::lock_guard guard(m_lock);
    return m_error;
}

bool IAsyncResult::Cancel()
{
    if (!m_cancelable)
        throw NotSupportedError("this result can't be cancelled");
    std::function<void()> stop;
    {
        const std::lock_guard guard(m_lock);
        if (m_done)
            return false;
        m_cancellationRequested = true;
        stop.swap(m_stop);
    }
    if (stop)
        stop();
    SetCancelled();
    return true;
}

void IAsyncResult::StopWith(std::function<void()> stop)
{
    const std::lock_guard guard(m_lock);
    if (!m_done)
        m_stop = std::move(stop);
}

void IAsyncResult::SetCancelled()
{
    if (m_cancelable)
        Complete([this] {
            m_cancelled = true;
            m_error = std::make_exception_ptr(CancelledError());
        });
}

void IAsyncResult::SetException(std::exception_ptr error)
{
    Complete([&] { m_error = std::move(error); });
}

void IAsyncResult::SetException(std::string_view error)
{
    SetException(std::make_exception_ptr(std::runtime_error(error.empty() ? "unknown error!" : std::string(error))));
}

void IAsyncResult::OnDone(std::function<void(IAsyncResult&)> callback)
{
    {
        const std::lock_guard guard(m_lock);
        if (!m_done) {
            m_callbacks.push_back(std::move(callback));
            return;
        }
    }
    Call([&] { callback(*this); }, "callback");
}

void IAsyncResult::Raise()
{
    std::vector<std::function<void(IAsyncResult&)>> callbacks;
    std::function<void()> stop; // freed outside the lock: it may hold the last reference to someone
    {
        const std::lock_guard guard(m_lock);
        callbacks.swap(m_callbacks);
        stop.swap(m_stop);
    }
    for (const auto& callback : callbacks)
        Call([&] { callback(*this); }, "callback");
    RaiseTyped();
}

void IAsyncResult::Call(const std::function<void()>& callback, const char* kind) const
{
    try {
        callback();
    } catch (const std::exception& error) {
        CDebug::LogWarning("Class[AsyncResult] {} exception.Error:{}", kind, error.what());
    }
}

void IAsyncResult::WaitForDone()
{
    std::unique_lock guard(m_lock);
    if (!m_changed.wait(guard, common::ThisThreadsStop(), [this] { return m_done.load(); }))
        throw DisposedError("Executors");
}

void IAsyncResult::WaitOrThrow(int milliseconds)
{
    std::exception_ptr error;
    {
        std::unique_lock guard(m_lock);
        const auto isDone = [this] { return m_done.load(); };
        const std::stop_token& stop = common::ThisThreadsStop();
        const bool done = milliseconds <= 0
                              ? m_changed.wait(guard, stop, isDone)
                              : m_changed.wait_for(guard, stop, std::chrono::milliseconds(milliseconds), isDone);
        if (!done && stop.stop_requested())
            throw DisposedError("Executors");
        if (!done)
            throw TimeoutError();
        error = m_error;
    }
    if (error)
        std::rethrow_exception(error);
}
