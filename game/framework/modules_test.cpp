/*
 * Takes the framework through its whole life in one test, with lookups and updates tried before
 * creation and after release, and checks in the other that exceptions from a manager's hooks don't
 * reach the caller. Both advance the engine world by hand, since start routines need frames to
 * finish, and end it afterwards.
 */
#include "game/framework/managers.h"
#include "game/framework/message_module.h"
#include "game/framework/timers.h"

#include "engine/core/device.h"
#include "engine/core/world.h"

#include <gtest/gtest.h>

#include <filesystem>

#include <unistd.h>

TEST(Modules, LiveFromTheFrameworksStartToItsRelease)
{
    const std::string folder = testing::TempDir() + "halvric-modules-" + std::to_string(getpid());
    engine::Folders::Set(folder, folder);
    EXPECT_EQ(Modules::Message(), nullptr);
    Framework& framework = Framework::Instance();
    framework.Update();
    framework.OnInitialization();
    EXPECT_NE(Modules::Timer(), nullptr);
    EXPECT_NE(Modules::Message(), nullptr);
    // The kernel's list names this module, but creating it gives nothing here, so the kernel has
    // skipped it.
    EXPECT_EQ(framework.Kernel()->Module(ModuleType::GUIModule), nullptr);

    int started = 0;
    framework.CreateCall = [&](int count) { started = count; };
    engine::World::The().Host().StartRoutine(framework.OnCreate());
    // At most 60 frames: a start that hangs leaves `started` at 0 and fails below instead of
    // looping forever.
    for (int frame = 0; frame < 60 && !started; ++frame)
        engine::World::The().Frame();
    EXPECT_EQ(started, framework.TotalCount());
    EXPECT_TRUE(Modules::Timer()->IsRuning());

    // Another of the same type takes its place.
    const int count = framework.TotalCount();
    const TimerModule* first = Modules::Timer();
    // The new timer is made while the old one still lives, so their addresses must differ.
    framework.Kernel()->Register(std::make_unique<TimerModule>());
    EXPECT_EQ(framework.TotalCount(), count);
    EXPECT_NE(Modules::Timer(), first);

    framework.Release();
    EXPECT_EQ(Modules::Timer(), nullptr);
    framework.Update();
    engine::World::End();
    std::filesystem::remove_all(folder);
}

namespace {

class Odd : public Manager {
protected:
    bool OnInitialization() override { throw std::runtime_error("it can't be made"); }
};

class Failing : public Manager {
public:
    int updates = 0;

protected:
    engine::Routine OnStart() override
    {
        // The failure comes when the routine is resumed, not in the call that starts it.
        co_await engine::NextFrame();
        throw std::runtime_error("it can't start");
    }
    void OnUpdate() override
    {
        ++updates;
        throw std::runtime_error("it can't run");
    }
};

} // namespace

TEST(Managers, FailuresStayWhereTheyHappen)
{
    Odd odd;
    odd.Initialization();
    EXPECT_FALSE(odd.IsCreated());
    Failing failing;
    failing.Initialization();
    EXPECT_TRUE(failing.IsCreated());
    engine::World::The().Host().StartRoutine(failing.Start());
    engine::World::The().Frame();
    engine::World::The().Frame();
    EXPECT_FALSE(failing.IsRuning());
    failing.Update();
    failing.Update();
    // Neither the failed start nor the first throw keeps the second Update from reaching the hook.
    EXPECT_EQ(failing.updates, 2);
    engine::World::End();
}
