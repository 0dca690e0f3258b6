// Work on a worker together with what happens around it. Callbacks come on the main thread unless told otherwise; the
// worker waits for them, so they keep their order: before, progress, after or error, finish.
//
//     AsyncTask<int>::Create([](auto&) { return CountFiles(); })
//         ->OnPostExecute([](int count) { Show(count); })
//         ->OnError([](const std::string& why) { Tell(why); })
//         ->Start();
#pragma once

#include "game/base/debug.h"
#include "game/base/executors.h"

#include "engine/core/clock.h"
#include "engine/core/routine.h"

#include <atomic>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

enum class On { MainThread, Worker };

template <class T = void, class P = void>
class AsyncTask : public std::enable_shared_from_this<AsyncTask<T, P>> {
    struct Nothing {};
    template <class V>
    using Callback = typename std::conditional_t<
        std::is_void_v<V>, std::type_identity<std::function<void()>>,
        std::type_identity<std::function<void(const std::conditional_t<std::is_void_v<V>, Nothing, V>&)>>>::type;

public:
    using Ptr = std::shared_ptr<AsyncTask>;
    using Promise = AsyncResult<T, P>; // to report progress and to see a cancellation
    using Work = std::function<T(Promise&)>;

    static Ptr Create(Work work, bool cancelable = false) { return Ptr(new AsyncTask(std::move(work), cancelable)); }

    // Before Start.
    Ptr OnPreExecute(std::function<void()> callback, On on = On::MainThread)
    {
        m_pre.push_back({std::move(callback), on});
        return this->shared_from_this();
    }
    Ptr OnPostExecute(Callback<T> callback, On on = On::MainThread)
    {
        m_post.push_back({std::move(callback), on});
        return this->shared_from_this();
    }
    // On the worker for each report. On the main thread once a frame with the latest, as long as the work runs.
    Ptr OnProgressUpdate(Callback<P> callback, On on = On::MainThread)
        requires(!std::is_void_v<P>)
    {
        if (on == On::Worker)
            m_result->OnProgressCallback(std::move(callback));
        else
            m_progress.push_back({std::move(callback), on});
        return this->shared_from_this();
    }
    // After a failure and after a cancellation.
    Ptr OnError(std::function<void(const std::string&)> callback, On on = On::MainThread)
    {
        m_error.push_back({std::move(callback), on});
        return this->shared_from_this();
    }
    Ptr OnFinish(std::function<void()> callback, On on = On::MainThread)
    {
        m_finish.push_back({std::move(callback), on});
        return this->shared_from_this();
    }

    // Once. The delay is real time.
    Ptr Start(int delayMilliseconds = 0);

    bool Cancel() { return m_result->Cancel(); }
    const typename Promise::Ptr& Result() const { return m_result; }
    // The work and all callbacks are over.
    bool IsDone() const { return m_result->IsDone() && !m_running; }

private:
    template <class Function>
    struct Entry {
        Function function;
        On on;
    };

    AsyncTask(Work work, bool cancelable) : m_work(std::move(work)), m_result(std::make_shared<Promise>(cancelable)) {}

    void Run();
    template <class Function, class... Args>
    static void Call(On on, const std::vector<Entry<Function>>& entries, const Args&... args)
    {
        for (const Entry<Function>& entry : entries)
            if (entry.on == on)
                Guarded("A task's callback failed: ", [&] {
                    if (on == On::Worker)
                        entry.function(args...);
                    else // a copy: when the program ends in it, nobody waits here any more
                        Executors::RunOnMainThread(std::bind_front(entry.function, args...), true);
                });
    }
    template <class Function, class... Args>
    static void CallAll(const std::vector<Entry<Function>>& entries, const Args&... args)
    {
        Call(On::MainThread, entries, args...);
        Call(On::Worker, entries, args...);
    }
    static engine::Routine StartLater(Ptr task, double seconds)
    {
        co_await engine::RealSeconds(seconds);
        task->Start();
    }

    static engine::Routine TellProgress(Ptr task)
    {
        while (!task->m_result->IsDone()) {
            for (const Entry<Callback<P>>& entry : task->m_progress)
                Guarded("A task's callback failed: ", [&] { entry.function(task->m_result->Progress()); });
            co_await engine::NextFrame();
        }
    }

    Work m_work;
    typename Promise::Ptr m_result;
    std::atomic<bool> m_running = false;
    std::vector<Entry<std::function<void()>>> m_pre;
    std::vector<Entry<Callback<P>>> m_progress;
    std::vector<Entry<Callback<T>>> m_post;
    std::vector<Entry<std::function<void(const std::string&)>>> m_error;
    std::vector<Entry<std::function<void()>>> m_finish;
};

template <class T, class P>
typename AsyncTask<T, P>::Ptr AsyncTask<T, P>::Start(int delayMilliseconds)
{
    const Ptr self = this->shared_from_this();
    if (delayMilliseconds > 0) {
        Executors::RunOnCoroutineNoReturn(StartLater(self, delayMilliseconds * 0.001));
    } else if (m_result->IsDone()) {
        CDebug::LogWarning("The task has been done!");
    } else if (m_running.exchange(true)) {
        CDebug::LogWarning("The task is running!");
    } else {
        Call(On::MainThread, m_pre); // on the main thread they have run when this returns
        Executors::RunAsyncNoReturn([self] { self->Run(); });
        if constexpr (!std::is_void_v<P>)
            if (!m_progress.empty())
                Executors::RunOnCoroutineNoReturn(TellProgress(self));
    }
    return self;
}

template <class T, class P>
void AsyncTask<T, P>::Run()
{
    Call(On::Worker, m_pre);
    if (!m_result->IsDone()) {
        try {
            if constexpr (std::is_void_v<T>) {
                m_work(*m_result);
                m_result->SetResult();
            } else {
                m_result->SetResult(m_work(*m_result));
            }
        } catch (...) {
            m_result->SetException(std::current_exception());
        }
    }
    if (m_result->Failed())
        CallAll(m_error, ErrorText(m_result->Exception()));
    else if constexpr (std::is_void_v<T>)
        CallAll(m_post);
    else
        CallAll(m_post, m_result->Result());
    CallAll(m_finish);
    m_running = false;
}
