// A value that comes later: written once by whoever does the work, read by whoever waits. Any thread may do either.
//
//     auto size = Executors::RunAsync([path] { return CountBytes(path); });
//     size->OnCallback([](AsyncResult<int>& result) { ... });   // on the thread that completes it
//     co_await engine::Done(size);                              // or in a routine
//     int bytes = size->WaitForResult();                        // or on a worker: throws what the work threw
#pragma once

#include <atomic>
#include <condition_variable>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

struct CancelledError : std::runtime_error {
    CancelledError() : runtime_error("the operation was cancelled") {}
};
struct TimeoutError : std::runtime_error {
    TimeoutError() : runtime_error("the operation has timed out") {}
};
struct NotSupportedError : std::logic_error {
    using logic_error::logic_error;
};
struct DisposedError : std::runtime_error {
    explicit DisposedError(const std::string& name) : runtime_error(name + " has been shut down") {}
};

// The message of a stored error; empty for none.
std::string ErrorText(const std::exception_ptr& error);

// What all results have in common, whatever they carry. Held by shared_ptr on both sides.
class IAsyncResult {
public:
    explicit IAsyncResult(bool cancelable = false) : m_cancelable(cancelable) {}
    virtual ~IAsyncResult() = default;
    IAsyncResult(const IAsyncResult&) = delete;
    IAsyncResult& operator=(const IAsyncResult&) = delete;

    bool IsDone() const { return m_done.load(std::memory_order_acquire); }
    bool IsCancelled() const;
    std::exception_ptr Exception() const; // set after a failure and after a cancellation
    bool Failed() const { return Exception() != nullptr; }

    // Completes it as cancelled at once, whatever its worker is doing. False when it was done already; throws
    // NotSupportedError when it can't be cancelled.
    bool Cancel();
    bool IsCancellationRequested() const { return m_cancellationRequested; } // a worker may stop early

    // Runs once, when it is done: on the completing thread, or now. These run before the typed callbacks.
    void OnDone(std::function<void(IAsyncResult&)> callback);

    // Blocks. Not for the main thread: there a routine waits with engine::Done. A worker gets DisposedError when the
    // program ends first.
    void WaitForDone();

    void SetException(std::exception_ptr error);
    void SetException(std::string_view error); // an empty text reads "unknown error!"
    void SetCancelled();

    // Called once by a cancellation, before the result completes: ends what works for it.
    void StopWith(std::function<void()> stop);

protected:
    // Stores under the lock and completes, unless it is done already.
    template <class Store>
    bool Complete(Store&& store);
    void WaitOrThrow(int milliseconds);
    void Call(const std::function<void()>& callback, const char* kind) const;
    virtual void RaiseTyped() {}

    mutable std::mutex m_lock;

private:
    void Raise();

    std::condition_variable_any m_changed; // also wakes a worker whose work isn't wanted any more
    std::atomic<bool> m_done = false;
    std::atomic<bool> m_cancellationRequested = false;
    bool m_cancelled = false;
    const bool m_cancelable;
    std::exception_ptr m_error;
    std::function<void()> m_stop;
    std::vector<std::function<void(IAsyncResult&)>> m_callbacks;
};

// `P` is the kind of progress that it reports, if any.
template <class T = void, class P = void>
class AsyncResult final : public IAsyncResult {
    struct Nothing {};
    using Held = std::conditional_t<std::is_void_v<T>, Nothing, T>;
    using Report = std::conditional_t<std::is_void_v<P>, Nothing, P>;

public:
    using Ptr = std::shared_ptr<AsyncResult>;
    using IAsyncResult::IAsyncResult;

    // A result that is complete from the start.
    static Ptr Of(Held value)
    {
        auto result = std::make_shared<AsyncResult>();
        result->SetResult(std::move(value));
        return result;
    }
    static Ptr Failure(std::string_view error)
    {
        auto result = std::make_shared<AsyncResult>();
        result->SetException(error);
        return result;
    }

    void SetResult(Held value = {})
    {
        Complete([&] { m_value = std::move(value); });
    }

    // The empty value while it isn't done and after a failure.
    Held Result() const
    {
        const std::lock_guard guard(m_lock);
        return m_value ? *m_value : Held();
    }

    void OnCallback(std::function<void(AsyncResult&)> callback)
    {
        {
            const std::lock_guard guard(m_lock);
            if (!IsDone() || !m_raised) {
                m_typed.push_back(std::move(callback));
                return;
            }
        }
        Call([&] { callback(*this); }, "callback");
    }

    // Blocks until it is done, or at most so long when a time is given; throws TimeoutError or the work's error.
    T WaitForResult(int milliseconds = 0)
    {
        WaitOrThrow(milliseconds);
        if constexpr (!std::is_void_v<T>)
            return Result();
    }

    Report Progress() const
    {
        const std::lock_guard guard(m_lock);
        return m_progress;
    }
    // Told to the callbacks on this thread, as long as the result isn't done.
    void UpdateProgress(Report progress)
    {
        std::vector<std::function<void(const Report&)>> callbacks;
        {
            const std::lock_guard guard(m_lock);
            m_progress = progress;
            callbacks = m_progressCallbacks;
        }
        for (const auto& callback : callbacks)
            Call([&] { callback(progress); }, "progress callback");
    }
    void OnProgressCallback(std::function<void(const Report&)> callback)
    {
        {
            const std::lock_guard guard(m_lock);
            if (!IsDone()) {
                m_progressCallbacks.push_back(std::move(callback));
                return;
            }
        }
        Call([&] { callback(Progress()); }, "progress callback");
    }

private:
    void RaiseTyped() override
    {
        std::vector<std::function<void(AsyncResult&)>> callbacks;
        {
            const std::lock_guard guard(m_lock);
            m_raised = true;
            callbacks.swap(m_typed);
            m_progressCallbacks.clear();
        }
        for (const auto& callback : callbacks)
            Call([&] { callback(*this); }, "callback");
    }

    std::optional<Held> m_value;
    Report m_progress{};
    bool m_raised = false;
    std::vector<std::function<void(AsyncResult&)>> m_typed;
    std::vector<std::function<void(const Report&)>> m_progressCallbacks;
};

template <class Store>
bool IAsyncResult::Complete(Store&& store)
{
    {
        const std::lock_guard guard(m_lock);
        if (m_done)
            return false;
        store();
        m_done.store(true, std::memory_order_release);
    }
    m_changed.notify_all();
    Raise();
    return true;
}
