#include "game/base/executors.h"

#include "game/base/debug.h"

#include "common/stop.h"

#include "engine/core/main_thread.h"
#include "engine/core/world.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace {

struct Job {
    std::function<void()> run;
    std::function<void(std::exception_ptr)> refuse;
};

constexpr std::chrono::milliseconds kLongStep{150};

// Shared by all threads.
std::mutex s_lock;
std::vector<std::shared_ptr<Job>> s_pending; // for the main thread, which was sent each
std::vector<engine::RoutineId> s_stopping;   // likewise
std::deque<Job> s_work;                      // for the workers
std::condition_variable s_workCame;
std::vector<std::thread> s_workers;
int s_idle = 0;
bool s_disposed = false;
std::stop_source s_stop; // of the workers: wakes those that wait for a result

// A worker may block on the main thread or on a slow server, so there are more than processors.
constexpr size_t kMostWorkers = 16;

std::exception_ptr Disposed()
{
    return std::make_exception_ptr(DisposedError("Executors"));
}

void Refuse(const Job& job)
{
    if (job.refuse)
        job.refuse(Disposed());
}

void WorkerMain()
{
    std::unique_lock guard(s_lock);
    common::HeedStop(s_stop.get_token());
    while (true) {
        ++s_idle;
        s_workCame.wait(guard, [] { return s_disposed || !s_work.empty(); });
        --s_idle;
        if (s_disposed)
            return;
        {
            const Job job = std::move(s_work.front());
            s_work.pop_front();
            guard.unlock();
            Guarded("Error on a worker: ", job.run);
        }
        guard.lock();
    }
}

// Owns the routines, and says when a step's work was long.
class MainThreadExecutor : public engine::Behaviour {
public:
    void OnFixedStep() override
    {
        if (took > kLongStep)
            CDebug::LogWarning("The running time of tasks in the main thread executor is too long.these tasks take {0} "
                               "milliseconds.",
                               std::chrono::duration_cast<std::chrono::milliseconds>(took).count());
        took = {};
    }
    void OnQuit() override { Executors::Destroy(); }

    std::chrono::steady_clock::duration took{};
};

engine::Ref<MainThreadExecutor> s_executor;

engine::Behaviour& Host()
{
    if (!s_executor)
        Executors::Create();
    return *s_executor;
}

// What is to stop does so before anything begins.
void StopRoutines()
{
    std::vector<engine::RoutineId> stopping;
    {
        const std::lock_guard guard(s_lock);
        stopping.swap(s_stopping);
    }
    for (const engine::RoutineId id : stopping)
        if (s_executor)
            s_executor->StopRoutine(id);
}

void RunOnTurn(const std::shared_ptr<Job>& job)
{
    StopRoutines();
    {
        const std::lock_guard guard(s_lock);
        if (std::erase(s_pending, job) == 0) // the program ended first
            return;
    }
    const auto start = std::chrono::steady_clock::now();
    try {
        job->run();
    } catch (const std::exception& error) {
        CDebug::LogWarning("Task execution exception! error:{0}", error.what());
    }
    if (s_executor)
        s_executor->took += std::chrono::steady_clock::now() - start;
}

// Parameters by value: they live as long as the routine.
engine::Routine Complete(engine::Routine routine, std::shared_ptr<IAsyncResult> promise, std::function<void()> atEnd)
{
    try {
        co_await std::move(routine);
    } catch (...) {
        const std::exception_ptr error = std::current_exception();
        CDebug::LogError(ErrorText(error));
        promise->SetException(error);
    }
    if (!promise->IsDone())
        atEnd();
}

} // namespace

void Executors::Create()
{
    if (s_executor)
        return;
    engine::GameObject* object = engine::GameObject::Create("MainThreadExecutor");
    object->KeepAcrossScenes();
    s_executor = object->Add<MainThreadExecutor>();
    const std::lock_guard guard(s_lock);
    if (s_disposed)
        s_stop = {};
    s_disposed = false;
}

void Executors::Destroy()
{
    std::vector<Job> refused;
    std::vector<std::thread> workers;
    std::stop_source stop(std::nostopstate);
    {
        const std::lock_guard guard(s_lock);
        s_disposed = true;
        for (const std::shared_ptr<Job>& job : std::exchange(s_pending, {}))
            refused.push_back(*job);
        refused.insert(refused.end(), std::make_move_iterator(s_work.begin()), std::make_move_iterator(s_work.end()));
        s_work.clear();
        s_stopping.clear();
        workers.swap(s_workers);
        stop = s_stop;
    }
    stop.request_stop();
    s_workCame.notify_all();
    if (s_executor)
        s_executor->StopAllRoutines();
    for (const Job& job : refused)
        Refuse(job);
    for (std::thread& worker : workers)
        worker.join();
}

bool Executors::IsDisposed()
{
    const std::lock_guard guard(s_lock);
    return s_disposed;
}

bool Executors::IsMainThread()
{
    return engine::MainThread::IsCurrent();
}

void Executors::Queue(std::function<void()> run, std::function<void(std::exception_ptr)> refuse)
{
    {
        const std::lock_guard guard(s_lock);
        if (!s_disposed) {
            const auto job = std::make_shared<Job>(Job{std::move(run), std::move(refuse)});
            s_pending.push_back(job);
            engine::MainThread::Post([job] { RunOnTurn(job); }, engine::MainThread::InFixedStep);
            return;
        }
    }
    if (refuse)
        refuse(Disposed());
}

void Executors::Work(std::function<void()> run, std::function<void(std::exception_ptr)> refuse)
{
    {
        const std::lock_guard guard(s_lock);
        if (!s_disposed) {
            s_work.push_back({std::move(run), std::move(refuse)});
            if (size_t(s_idle) < s_work.size() && s_workers.size() < kMostWorkers)
                s_workers.emplace_back(WorkerMain);
            s_workCame.notify_one();
            return;
        }
    }
    if (refuse)
        refuse(Disposed());
}

void Executors::RunOnMainThread(std::function<void()> action, bool waitForExecution)
{
    if (IsDisposed())
        return;
    if (IsMainThread()) {
        action();
    } else if (waitForExecution) {
        const auto promise = std::make_shared<AsyncResult<>>();
        RunOnMainThread(std::move(action), promise);
        promise->WaitForResult();
    } else {
        Queue(std::move(action), nullptr);
    }
}

void Executors::RunOnMainThread(std::function<void()> action, const AsyncResult<>::Ptr& promise)
{
    const auto run = [promise, action = std::move(action)] {
        try {
            action();
            promise->SetResult();
        } catch (...) {
            promise->SetException(std::current_exception());
        }
    };
    if (IsMainThread() && !IsDisposed())
        run();
    else
        Queue(run, [promise](std::exception_ptr error) { promise->SetException(std::move(error)); });
}

void Executors::RunAsyncNoReturn(std::function<void()> action)
{
    Work(std::move(action), nullptr);
}

void Executors::RunOnCoroutineNoReturn(engine::Routine routine)
{
    const auto held = std::make_shared<engine::Routine>(std::move(routine));
    RunOnMainThread([held] { Host().StartRoutine(std::move(*held)); });
}

engine::RoutineId Executors::RunOnCoroutineReturn(engine::Routine routine)
{
    if (IsDisposed())
        return 0;
    return RunOnMainThread<engine::RoutineId>([&routine] { return Host().StartRoutine(std::move(routine)); });
}

void Executors::StopCoroutine(engine::RoutineId id)
{
    if (IsMainThread()) {
        if (s_executor)
            s_executor->StopRoutine(id);
        return;
    }
    const std::lock_guard guard(s_lock);
    if (s_disposed)
        return;
    s_stopping.push_back(id);
    engine::MainThread::Post(StopRoutines, engine::MainThread::InFixedStep);
}

void Executors::Drive(engine::Routine routine, std::shared_ptr<IAsyncResult> promise, std::function<void()> atEnd)
{
    if (IsDisposed()) {
        promise->SetException(Disposed());
        return;
    }
    const auto held = std::make_shared<engine::Routine>(Complete(std::move(routine), promise, std::move(atEnd)));
    RunOnMainThread([held, promise] {
        if (promise->IsDone()) // cancelled before its start
            return;
        const engine::RoutineId id = Host().StartRoutine(std::move(*held));
        promise->StopWith([id] { StopCoroutine(id); });
    });
}

AsyncResult<>::Ptr Executors::RunOnCoroutine(engine::Routine routine)
{
    auto promise = std::make_shared<AsyncResult<>>(true);
    Drive(std::move(routine), promise, [promise = promise.get()] { promise->SetResult(); });
    return promise;
}

namespace {

// A program that ends without quitting joins its workers too.
const struct AtExit {
    ~AtExit() { Executors::Destroy(); }
} s_atExit;

} // namespace
