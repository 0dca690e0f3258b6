#include "game/base/async_task.h"
#include "game/base/executors.h"

#include "common/stop.h"

#include "engine/core/clock.h"
#include "engine/core/world.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

class ExecutorsTest : public testing::Test {
protected:
    void SetUp() override
    {
        engine::Clock::SetStep(20);
        Executors::Create();
    }
    void TearDown() override
    {
        Executors::Destroy();
        engine::World::End();
    }
    // Frames until it is so; false after ten seconds.
    template <class Condition>
    static bool RunUntil(const Condition& isSo)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!isSo() && std::chrono::steady_clock::now() < end) {
            engine::World::The().Frame();
            std::this_thread::yield();
        }
        return isSo();
    }
};

engine::Routine Wait(AsyncResult<int>::Ptr promise, int value)
{
    co_await engine::NextFrame();
    if (value < 0)
        throw std::runtime_error("below zero");
    if (value > 0)
        promise->SetResult(value);
}

engine::Routine Forever()
{
    for (;;)
        co_await engine::NextFrame();
}

} // namespace

TEST_F(ExecutorsTest, WorkComesBackOnTheMainThread)
{
    // Each worker asks the main thread for something and hands its sum back there.
    constexpr int kCount = 200;
    int sum = 0;
    int wrongThread = 0;
    for (int i = 0; i < kCount; ++i)
        Executors::RunAsync([i] {
            return Executors::RunOnMainThread<int>([i] { return i; }) + 1;
        })->OnCallback([&](AsyncResult<int>& result) {
            const int value = result.Result();
            Executors::RunOnMainThread([&sum, &wrongThread, value] {
                sum += value;
                wrongThread += !Executors::IsMainThread();
            });
        });
    EXPECT_TRUE(RunUntil([&] { return sum == kCount * (kCount + 1) / 2; })) << sum;
    EXPECT_EQ(wrongThread, 0);
}

TEST_F(ExecutorsTest, ErrorsArriveWhereTheWorkWasAskedFor)
{
    const auto fromWorker = Executors::RunAsync([]() -> int { throw std::runtime_error("on the worker"); });
    const auto fromMain = Executors::RunAsync(
        [] { Executors::RunOnMainThread([] { throw std::runtime_error("on the main thread"); }, true); });
    Executors::RunAsyncNoReturn([] { throw std::runtime_error("for nobody"); });
    ASSERT_TRUE(RunUntil([&] { return fromWorker->IsDone() && fromMain->IsDone(); }));
    EXPECT_EQ(ErrorText(fromWorker->Exception()), "on the worker");
    EXPECT_EQ(ErrorText(fromMain->Exception()), "on the main thread");
}

TEST_F(ExecutorsTest, RoutinesCompleteTheirResult)
{
    struct Case {
        const char* name;
        int value;
        const char* error;
    };
    for (const Case& one : {Case{"a value", 5, ""}, Case{"an error", -1, "below zero"},
                            Case{"nothing", 0, "No value given the Result"}}) {
        SCOPED_TRACE(one.name);
        const auto result =
            Executors::RunOnCoroutine<int>([&](AsyncResult<int>::Ptr promise) { return Wait(promise, one.value); });
        EXPECT_FALSE(result->IsDone());
        ASSERT_TRUE(RunUntil([&] { return result->IsDone(); }));
        EXPECT_EQ(ErrorText(result->Exception()), one.error);
        EXPECT_EQ(result->Result(), std::max(0, one.value));
    }
    const auto cancelled =
        Executors::RunOnCoroutine<int>([](AsyncResult<int>::Ptr promise) { return Wait(promise, 5); });
    const size_t running = engine::World::The().AllRoutines().Count();
    EXPECT_TRUE(cancelled->Cancel());
    engine::World::The().Frame();
    EXPECT_LT(engine::World::The().AllRoutines().Count(), running);
    EXPECT_TRUE(cancelled->IsCancelled());
}

TEST_F(ExecutorsTest, QuittingInTheMiddleLeavesNobodyWaiting)
{
    std::atomic<int> refused = 0;
    std::atomic<int> started = 0;
    std::vector<AsyncResult<>::Ptr> results;
    for (int i = 0; i < 100; ++i)
        results.push_back(Executors::RunAsync([&] {
            ++started;
            try {
                Executors::RunOnMainThread<int>([] { return 1; });
            } catch (const DisposedError&) {
                ++refused;
                throw;
            }
        }));
    while (started == 0)
        std::this_thread::yield();
    engine::World::The().RequestQuit();
    for (const auto& result : results) {
        ASSERT_TRUE(result->IsDone());
        EXPECT_THROW(result->WaitForResult(), DisposedError);
    }
    EXPECT_EQ(refused, started);
    EXPECT_THROW(Executors::RunAsync([] { return 1; })->WaitForResult(), DisposedError);
}

TEST_F(ExecutorsTest, AWorkerThatWaitsDoesNotHoldUpTheEnd)
{
    struct Case {
        const char* name;
        std::function<void()> wait; // on the worker
        bool quits = false;         // by itself
    };
    const Case cases[] = {
        {"for a routine", [] { Executors::RunOnCoroutine(Forever())->WaitForResult(); }},
        {"for a result that nobody completes", [] { std::make_shared<AsyncResult<>>()->WaitForDone(); }},
        {"for the main thread, which it asks to quit",
         [] { Executors::RunOnMainThread([] { engine::World::The().RequestQuit(); }, true); }, true},
        {"in the step in which another quits",
         [] {
             Executors::RunOnMainThread([] { engine::World::The().RequestQuit(); });
             Executors::RunOnMainThread([] { ADD_FAILURE() << "ran after the end"; }, true);
         },
         true},
        {"between its blocks",
         [] {
             for (;;)
                 common::GoOnOrThrow();
         }},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        std::atomic<bool> started = false;
        const auto result = Executors::RunAsync([&] {
            started = true;
            one.wait();
        });
        ASSERT_TRUE(RunUntil([&] { return started && (!one.quits || engine::World::The().HasQuit()); }));
        engine::World::The().RequestQuit();
        EXPECT_TRUE(result->Failed());
        TearDown();
        SetUp();
    }
}

TEST_F(ExecutorsTest, ProgressIsToldOnceAFrame)
{
    std::atomic<bool> stop = false;
    int told = 0, last = 0;
    const auto task = AsyncTask<void, int>::Create([&](auto& promise) {
        for (int i = 1; !stop; ++i)
            promise.UpdateProgress(i);
    });
    task->OnProgressUpdate([&](int part) {
        EXPECT_GE(part, last);
        last = part;
        ++told;
    });
    task->Start();
    const uint64_t start = engine::Clock::FrameCount();
    ASSERT_TRUE(RunUntil([&] { return last > 1000; }));
    EXPECT_LE(told, int(engine::Clock::FrameCount() - start) + 1);
    stop = true;
    EXPECT_TRUE(RunUntil([&] { return task->IsDone(); }));
}

TEST_F(ExecutorsTest, TasksCallBackInTheirOrder)
{
    struct Case {
        const char* name;
        int value;
        std::vector<std::string> expected;
    };
    const Case cases[] = {
        {"it works", 3, {"before", "got 3", "over"}},
        {"it fails", -1, {"before", "failed: below zero", "over"}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        std::vector<std::string> told; // only the main thread writes
        const auto task = AsyncTask<int>::Create([&](auto&) {
            if (one.value < 0)
                throw std::runtime_error("below zero");
            return one.value;
        });
        task->OnPreExecute([&] { told.push_back("before"); })
            ->OnPostExecute([&](int value) { told.push_back("got " + std::to_string(value)); })
            ->OnError([&](const std::string& why) { told.push_back("failed: " + why); })
            ->OnFinish([&] { told.push_back("over"); })
            ->Start();
        EXPECT_EQ(told, std::vector<std::string>{"before"});
        ASSERT_TRUE(RunUntil([&] { return task->IsDone(); }));
        EXPECT_EQ(told, one.expected);
    }
}
