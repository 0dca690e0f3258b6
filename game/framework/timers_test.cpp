#include "game/framework/timers.h"

#include "engine/core/clock.h"
#include "engine/core/world.h"

#include <gtest/gtest.h>

namespace {

class TimersTest : public testing::Test {
protected:
    void SetUp() override
    {
        engine::Clock::SetStep(50);
        for (Module* module : {static_cast<Module*>(&timers), static_cast<Module*>(&frameTimers)}) {
            module->Initialization();
            engine::World::The().Host().StartRoutine(module->Start());
        }
        engine::World::The().Frame();
        engine::World::The().Frame();
        timers.Update(); // the next tick is a whole one away
    }
    void TearDown() override { engine::World::End(); }
    void Run(int milliseconds)
    {
        for (; milliseconds > 0; milliseconds -= 50) {
            engine::World::The().Frame();
            timers.Update();
            frameTimers.Update();
        }
    }

    TimerModule timers;
    FrameTimerModule frameTimers;
    int calls = 0;
};

} // namespace

TEST_F(TimersTest, CountsOnceOrAgainAndAgain)
{
    const auto count = [this](const std::string&) { ++calls; };
    EXPECT_TRUE(timers.AddTimer("tick", count, 800, TimerEventType::Repeat));
    Run(2600);
    EXPECT_EQ(calls, 3);
    timers.DelTimer("tick");
    calls = 0;
    EXPECT_TRUE(timers.AddTimer("once", count, 200, TimerEventType::Once));
    Run(1000);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(timers.HasTimer("once"));

    // What overshoots a period counts for the next.
    calls = 0;
    EXPECT_TRUE(frameTimers.AddTimer("beat", count, 130, TimerEventType::Repeat));
    Run(1350);
    EXPECT_EQ(calls, 10);
}

TEST_F(TimersTest, RefusesWhatCantBeTimed)
{
    const auto nothing = [](const std::string&) {};
    EXPECT_TRUE(timers.AddTimer("taken", nothing, 100, TimerEventType::Once));
    struct Case {
        const char* key;
        int time;
        TimerEventType type;
    };
    for (const Case& one : {Case{"", 100, TimerEventType::Once}, Case{"taken", 100, TimerEventType::Once},
                            Case{"a", 0, TimerEventType::Once}, Case{"a", -5, TimerEventType::Once},
                            Case{"a", 2147483647, TimerEventType::Once}, Case{"a", 100, TimerEventType::None}}) {
        EXPECT_FALSE(timers.AddTimer(one.key, nothing, one.time, one.type)) << one.key << one.time;
    }
    EXPECT_FALSE(timers.AddTimer("a", nullptr, 100, TimerEventType::Once));
}

TEST_F(TimersTest, CallbacksMayChangeAnyTimer)
{
    struct Case {
        const char* name;
        std::function<void()> act;           // of the timer "self", which repeats every 100 ms
        int selfCalls, otherCalls, newCalls; // after 300 ms
    };
    int self = 0, other = 0, fresh = 0;
    const auto addFresh = [&](const char* key) {
        timers.AddTimer(key, [&](const std::string&) { ++fresh; }, 100, TimerEventType::Repeat);
    };
    const Case cases[] = {
        {"deletes itself", [&] { timers.DelTimer("self"); }, 1, 3, 0},
        {"comes back as another",
         [&] {
             timers.DelTimer("self");
             addFresh("self");
         },
         1, 3, 2},
        {"replaces one that is due too",
         [&] {
             timers.DelTimer("other");
             addFresh("other");
         },
         3, 0, 2},
        {"fails", [] { throw std::runtime_error("a callback failed"); }, 3, 3, 0},
        {"adds many",
         [&] {
             for (int i = 0; i < 50; ++i)
                 addFresh(std::to_string(i).c_str());
         },
         3, 3, 100},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        self = other = fresh = 0;
        timers.AddTimer(
            "self",
            [&](const std::string&) {
                if (++self == 1)
                    one.act();
            },
            100, TimerEventType::Repeat);
        timers.AddTimer("other", [&](const std::string&) { ++other; }, 100, TimerEventType::Repeat);
        Run(300);
        EXPECT_EQ(self, one.selfCalls);
        EXPECT_EQ(other, one.otherCalls);
        EXPECT_EQ(fresh, one.newCalls);
        timers.Release();
        SetUp();
    }
}

TEST_F(TimersTest, WholeSecondsOfGameTime)
{
    SimpleTimerModule& seconds = *SimpleTimerModule::Instance();
    std::vector<int> told;
    EXPECT_FALSE(seconds.AddTimer(0, [](int) {}, 1, TimerEventType::Once));
    EXPECT_TRUE(seconds.AddTimer(
        1,
        [&](int key) {
            told.push_back(key);
            seconds.AddTimer(1, [&](int) { told.push_back(100); }, 1, TimerEventType::Once); // its key is free again
            seconds.DelTimer(2);
        },
        2, TimerEventType::Once));
    EXPECT_TRUE(seconds.AddTimer(2, [&](int key) { told.push_back(key); }, 2, TimerEventType::Repeat));
    Run(1900);
    EXPECT_TRUE(told.empty());
    Run(2200);
    EXPECT_EQ(told, (std::vector<int>{1, 100}));

    // Seconds don't get longer with the frames.
    engine::Clock::SetStep(300);
    EXPECT_TRUE(seconds.AddTimer(3, [this](int) { ++calls; }, 1, TimerEventType::Repeat));
    for (int i = 0; i < 100; ++i)
        engine::World::The().Frame();
    EXPECT_EQ(calls, 30);
}
