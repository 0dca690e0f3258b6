#include "game/base/async_result.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

using Result = AsyncResult<int>;
using Words = std::vector<std::string>;

struct Case {
    const char* name;
    std::function<void(Result&)> complete;
    int value;
    const char* error;
    bool cancelled;
};

} // namespace

TEST(AsyncResult, CompletesOnceAndTellsEveryoneOnce)
{
    const Case cases[] = {
        {"a value", [](Result& r) { r.SetResult(7); }, 7, "", false},
        {"an error text", [](Result& r) { r.SetException("no disk"); }, 0, "no disk", false},
        {"an empty error text", [](Result& r) { r.SetException(""); }, 0, "unknown error!", false},
        {"a cancellation", [](Result& r) { EXPECT_TRUE(r.Cancel()); }, 0, "the operation was cancelled", true},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        Result result(true);
        Words told;
        result.OnCallback([&](Result&) { told.push_back("typed"); });
        result.OnDone([&](IAsyncResult&) { throw std::runtime_error("a careless listener"); });
        result.OnDone([&](IAsyncResult& done) { told.push_back(done.IsDone() ? "plain" : "too early"); });
        one.complete(result);
        EXPECT_EQ(told, (Words{"plain", "typed"}));
        result.SetResult(8);
        result.SetException("late");
        EXPECT_FALSE(result.Cancel());
        result.OnCallback([&](Result&) { told.push_back("at once"); });
        EXPECT_EQ(told, (Words{"plain", "typed", "at once"}));

        EXPECT_EQ(result.Result(), one.value);
        EXPECT_EQ(ErrorText(result.Exception()), one.error);
        EXPECT_EQ(result.IsCancelled(), one.cancelled);
        if (result.Failed())
            EXPECT_ANY_THROW(result.WaitForResult());
        else
            EXPECT_EQ(result.WaitForResult(), one.value);
    }
}

TEST(AsyncResult, RefusesACancellationThatItWasNotMadeFor)
{
    Result result;
    EXPECT_THROW(result.Cancel(), NotSupportedError);
    EXPECT_FALSE(result.IsDone());
}

TEST(AsyncResult, AWaitEndsWithTheWorkOrWithItsTime)
{
    Result result;
    EXPECT_THROW(result.WaitForResult(5), TimeoutError);
    std::thread worker([&] { result.SetResult(3); });
    EXPECT_EQ(result.WaitForResult(), 3);
    worker.join();
}

TEST(AsyncResult, ReportsProgressUntilItIsDone)
{
    AsyncResult<int, float> result;
    std::vector<float> told;
    result.OnProgressCallback([&](float part) { told.push_back(part); });
    result.UpdateProgress(0.5f);
    result.SetResult(1);
    result.UpdateProgress(0.75f);
    EXPECT_EQ(told, std::vector<float>{0.5f});
    result.OnProgressCallback([&](float part) { told.push_back(part); });
    EXPECT_EQ(told, (std::vector<float>{0.5f, 0.75f}));
}
