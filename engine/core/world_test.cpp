#include "engine/core/world.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/workers.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <random>
#include <stdexcept>
#include <thread>

namespace engine {
namespace {

// Writes down which hook ran.
struct Diary : Behaviour {
    std::vector<std::string>& lines;
    explicit Diary(std::vector<std::string>& lines) : lines(lines) {}
    void OnWake() override { lines.push_back("wake"); }
    void OnEnable() override { lines.push_back("enable"); }
    void OnStart() override { lines.push_back("start"); }
    void OnFixedStep() override { lines.push_back("fixed"); }
    void OnFrame() override { lines.push_back("frame"); }
    void OnLateFrame() override { lines.push_back("late"); }
    void OnDisable() override { lines.push_back("disable"); }
    void OnDestroy() override { lines.push_back("destroy"); }
};

struct Acting : Behaviour {
    std::function<void()> act;
    explicit Acting(std::function<void()> act) : act(std::move(act)) {}
    void OnFrame() override { act(); }
};

class WorldTest : public testing::Test {
protected:
    WorldTest() { Clock::SetStep(20); }
    ~WorldTest() override { World::End(); }

    std::vector<std::string> lines; // outlives the objects
    std::vector<std::string> m_errors;
    Log::Subscription m_log = Log::Subscribe([this](const LogLine& line) {
        if (line.level == LogLevel::Error)
            m_errors.emplace_back(line.text);
    });
};

using Lines = std::vector<std::string>;

TEST_F(WorldTest, CountedFramesWaitForTheWorkers)
{
    std::atomic<int> done = 0;
    for (int i = 0; i < 5; ++i)
        Workers::Run([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(10)); // as a slow disk
            ++done;
        });
    World::The().Frame();
    EXPECT_EQ(done, 5);
}

TEST_F(WorldTest, HooksRunInTheirOrder)
{
    GameObject* object = GameObject::Create("lamp");
    object->Add<Diary>(lines);
    EXPECT_EQ(lines, (Lines{"wake", "enable"}));
    lines.clear();
    World::The().Frame();
    EXPECT_EQ(lines, (Lines{"start", "fixed", "frame", "late"}));
    lines.clear();
    object->SetActive(false);
    World::The().Frame();
    object->SetActive(true);
    EXPECT_EQ(lines, (Lines{"disable", "enable"}));
    lines.clear();
    object->Destroy();
    const Ref<GameObject> lamp = object;
    EXPECT_TRUE(lamp);
    World::The().Frame();
    EXPECT_FALSE(lamp);
    EXPECT_EQ(lines, (Lines{"fixed", "frame", "late", "disable", "destroy"}));
}

TEST_F(WorldTest, AnObjectUnderAnInactiveOneSleeps)
{
    GameObject* parent = GameObject::Create("house");
    parent->SetActive(false);
    GameObject::Create("lamp", parent)->Add<Diary>(lines);
    World::The().Frame();
    EXPECT_TRUE(lines.empty());
    parent->SetActive(true);
    EXPECT_EQ(lines, (Lines{"wake", "enable"}));
}

TEST_F(WorldTest, WhatOneBehaviourThrowsLeavesTheOthersAlone)
{
    int frames = 0;
    GameObject* object = GameObject::Create("lamp");
    object->Add<Acting>([&] { ++frames; });
    object->Add<Acting>([] { throw std::runtime_error("no oil"); });
    object->Add<Acting>([&] { ++frames; });
    World::The().Frame();
    World::The().Frame();
    EXPECT_EQ(frames, 4);
    ASSERT_EQ(m_errors.size(), 2u);
    EXPECT_NE(m_errors[0].find("OnFrame of lamp"), std::string::npos) << m_errors[0];
    EXPECT_NE(m_errors[0].find("no oil"), std::string::npos) << m_errors[0];
}

TEST_F(WorldTest, ObjectsMayDestroyAnythingWhileTheTreeIsWalked)
{
    // Each case destroys something from within a frame; the rest of that frame and the next ones go on.
    struct Case {
        const char* name;
        std::function<void(Ref<GameObject> self, Ref<GameObject> parent, Ref<GameObject> next)> destroy;
        int framesOfNext;
    };
    const Case cases[] = {
        {"itself", [](auto self, auto, auto) { self->DestroyNow(); }, 2},
        {"its parent", [](auto, auto parent, auto) { parent->DestroyNow(); }, 0},
        {"the next one", [](auto, auto, auto next) { next ? next->DestroyNow() : void(); }, 0},
        {"its parent at the frame's end", [](auto, auto parent, auto) { parent->Destroy(); }, 1},
        {"everything", [](auto, auto, auto) { World::The().ClearScene(); }, 0},
    };
    for (const Case& one : cases) {
        int frames = 0;
        const Ref<GameObject> parent = GameObject::Create("parent");
        const Ref<GameObject> self = GameObject::Create("self", parent.Get());
        const Ref<GameObject> next = GameObject::Create("next", parent.Get());
        self->Add<Acting>([&, self, parent, next] { one.destroy(self, parent, next); });
        next->Add<Acting>([&] { ++frames; });
        World::The().Frame();
        World::The().Frame();
        EXPECT_EQ(frames, one.framesOfNext) << one.name;
        World::The().ClearScene();
    }
    EXPECT_TRUE(m_errors.empty());
}

TEST_F(WorldTest, AnObjectCannotGoUnderItself)
{
    GameObject* above = GameObject::Create("above");
    GameObject* below = GameObject::Create("below", above);
    above->SetParent(below);
    EXPECT_EQ(above->Parent(), nullptr);
    EXPECT_EQ(m_errors.size(), 1u);
}

TEST_F(WorldTest, PlacesFollowTheirParents)
{
    GameObject* ship = GameObject::Create("ship");
    GameObject* mast = GameObject::Create("mast", ship);
    mast->Place().SetPosition({0, 5, 1});
    ship->Place().SetPosition({10, 0, 0});
    ship->Place().SetEulerDegrees({0, 90, 0});
    const glm::vec3 top = mast->Place().WorldPosition();
    EXPECT_NEAR(top.x, 11, 1e-4);
    EXPECT_NEAR(top.y, 5, 1e-4);
    EXPECT_NEAR(top.z, 0, 1e-4);
    mast->SetParent(nullptr, true);
    EXPECT_NEAR(mast->Place().Position().x, 11, 1e-4);
    EXPECT_NEAR(mast->Place().EulerDegrees().y, 90, 1e-3);
}

TEST_F(WorldTest, AFlatParentLosesNoOther)
{
    GameObject* sheet = GameObject::Create("sheet");
    GameObject* dot = GameObject::Create("dot", sheet);
    sheet->Place().SetPosition({1, 0, 0});
    sheet->Place().SetScale({2, 2, 0});
    dot->Place().SetWorldPosition({5, 6, 7});
    EXPECT_EQ(dot->Place().Position(), glm::vec3(2, 3, 0));
}

// Changes the tree at random in each of its hooks and in a routine, and keeps the rules of the hooks.
class Rioter : public Behaviour {
public:
    struct Riot {
        std::minstd_rand random;
        std::vector<Ref<GameObject>> objects;
        int deedsLeft = 0;
        int awake = 0;
        std::vector<std::string> broken;
    };
    explicit Rioter(Riot& riot) : m_riot(riot) {}

    void OnWake() override { Now("wake", !m_awake && !m_gone), m_awake = true, ++m_riot.awake, Act(); }
    void OnEnable() override { Now("enable", m_awake && !m_on && !m_gone), m_on = true, Act(); }
    void OnStart() override
    {
        Now("start", m_on);
        StartRoutine(Run());
        Act();
    }
    void OnFixedStep() override { Now("fixed step", m_on), Act(); }
    void OnFrame() override { Now("frame", m_on), Act(); }
    void OnLateFrame() override { Now("late frame", m_on), Act(); }
    void OnHierarchyChanged() override { Now("hierarchy", !m_gone), Act(); }
    void OnDisable() override { Now("disable", m_on), m_on = false, Act(); }
    void OnDestroy() override { Now("destroy", m_awake && !m_on && !m_gone), m_gone = true, --m_riot.awake, Act(); }

private:
    void Now(const char* hook, bool isRight)
    {
        if (!isRight)
            m_riot.broken.push_back(hook);
    }
    Routine Run()
    {
        for (;;) {
            Act();
            co_await NextFrame();
        }
    }
    GameObject* Anyone()
    {
        for (int tries = 0; tries < 5 && !m_riot.objects.empty(); ++tries)
            if (GameObject* found = m_riot.objects[m_riot.random() % m_riot.objects.size()].Get())
                return found;
        return nullptr;
    }
    void Act()
    {
        if (m_riot.deedsLeft-- <= 0)
            return;
        GameObject* const one = m_riot.random() % 2 ? &Owner() : Anyone();
        GameObject* const other = Anyone();
        if (!one)
            return;
        switch (m_riot.random() % 12) {
        case 0:
        case 1:
        case 2:
            m_riot.objects.emplace_back(GameObject::Create("rioter", other));
            m_riot.objects.back()->Add<Rioter>(m_riot);
            break;
        case 3:
            one->SetParent(other);
            break;
        case 4:
            one->SetParent(nullptr, true);
            break;
        case 5:
            one->SetActive(false);
            break;
        case 6:
            one->SetActive(true);
            break;
        case 7:
            one->DestroyNow();
            break;
        case 8:
            one->Destroy();
            break;
        case 9:
            one->SetSiblingIndex(m_riot.random() % 4);
            break;
        case 10:
            one->Add<Rioter>(m_riot);
            break;
        case 11:
            if (Rioter* rioter = one->Get<Rioter>())
                m_riot.random() % 2 ? GameObject::Destroy(rioter) : rioter->SetEnabled(!rioter->IsEnabled());
            break;
        }
    }

    Riot& m_riot;
    bool m_awake = false, m_on = false, m_gone = false;
};

TEST_F(WorldTest, EveryHookMayTurnTheTreeUpsideDown)
{
    for (uint32_t seed = 1; seed <= 60; ++seed) {
        SCOPED_TRACE(seed);
        Rioter::Riot riot{.random = std::minstd_rand(seed)};
        for (int frame = 0; frame < 20; ++frame) {
            riot.deedsLeft = 100;
            riot.objects.emplace_back(GameObject::Create("first"))->Add<Rioter>(riot);
            World::The().Frame();
            std::erase_if(riot.objects, [](const auto& object) { return !object; });
            for (const Ref<GameObject>& object : riot.objects) // none was left out when its parent changed
                EXPECT_EQ(object->IsActiveInTree(),
                          object->IsActive() && (!object->Parent() || object->Parent()->IsActiveInTree()));
        }
        riot.deedsLeft = 1000;
        World::End();
        EXPECT_EQ(riot.awake, 0);
        EXPECT_TRUE(riot.broken.empty()) << riot.broken.front();
    }
}

TEST_F(WorldTest, AQuitRequestCanBeRefused)
{
    bool mayQuit = false;
    const World::Hook hook = World::The().OnWantsToQuit([&] { return mayQuit; });
    World::The().RequestQuit();
    EXPECT_FALSE(World::The().HasQuit());
    mayQuit = true;
    World::The().RequestQuit();
    EXPECT_TRUE(World::The().HasQuit());
}

// ---- routines

Routine Count(int& steps, int until)
{
    while (steps < until) {
        ++steps;
        co_await NextFrame();
    }
}

Routine Quick(int& steps)
{
    ++steps;
    co_return;
}

Routine Fail()
{
    co_await NextFrame();
    throw std::runtime_error("lost the thread");
}

Routine Parent(Lines& lines, int& steps)
{
    co_await Count(steps, 2);
    lines.push_back("counted");
    for (int i = 0; i < 10000; ++i)
        co_await Quick(steps); // ends at once; none of them may grow the stack
    lines.push_back("quick ones");
    try {
        co_await Fail();
    } catch (const std::exception& error) {
        lines.push_back(error.what());
    }
    co_await Seconds(0.05);
    lines.push_back("end");
}

TEST_F(WorldTest, RoutinesWaitForEachOther)
{
    Behaviour& host = World::The().Host();
    int steps = 0;
    const RoutineId id = host.StartRoutine(Parent(lines, steps));
    EXPECT_EQ(steps, 1); // the first step runs at once
    World::The().Frame();
    EXPECT_EQ(steps, 2);
    World::The().Frame(); // the child ends, and the parent goes on in the same frame
    EXPECT_EQ(lines, (Lines{"counted", "quick ones"}));
    EXPECT_EQ(steps, 10002);
    World::The().Frame();
    EXPECT_EQ(lines.back(), "lost the thread");
    for (int frame = 0; frame < 2; ++frame)
        World::The().Frame();
    EXPECT_TRUE(host.IsRoutineRunning(id));
    World::The().Frame();
    EXPECT_FALSE(host.IsRoutineRunning(id));
    EXPECT_EQ(lines.back(), "end");
}

Routine Ask(int& asked)
{
    const auto isThird = [&asked] { return ++asked == 3; };
    co_await Until(isThird);
}

TEST_F(WorldTest, AConditionIsAskedOnceAFrame)
{
    Behaviour& host = World::The().Host();
    int asked = 0;
    const RoutineId id = host.StartRoutine(Ask(asked));
    EXPECT_EQ(asked, 1);
    World::The().Frame();
    EXPECT_EQ(asked, 2);
    EXPECT_TRUE(host.IsRoutineRunning(id));
    World::The().Frame();
    EXPECT_EQ(asked, 3);
    EXPECT_FALSE(host.IsRoutineRunning(id));
}

Routine DestroyOwner(GameObject* owner, Lines& lines)
{
    struct Goodbye {
        Lines& lines;
        ~Goodbye() { lines.push_back("locals freed"); }
    } goodbye{lines};
    co_await NextFrame();
    owner->DestroyNow();
    lines.push_back("still here");
    co_await NextFrame();
    lines.push_back("never");
}

TEST_F(WorldTest, ARoutineEndsWithItsOwnerEvenWhenItKillsIt)
{
    GameObject* object = GameObject::Create("short-lived");
    Behaviour* owner = object->Add<Acting>([] {});
    owner->StartRoutine(DestroyOwner(object, lines));
    for (int frame = 0; frame < 3; ++frame)
        World::The().Frame();
    EXPECT_EQ(lines, (Lines{"still here", "locals freed"}));
}

TEST_F(WorldTest, AFailedRoutineIsToldAndTheNextFrameRuns)
{
    World::The().Host().StartRoutine(Fail());
    World::The().Frame();
    World::The().Frame();
    ASSERT_EQ(m_errors.size(), 1u);
    EXPECT_NE(m_errors[0].find("lost the thread"), std::string::npos);
}

TEST_F(WorldTest, PostedWorkRunsInTheNextFrame)
{
    std::thread([&] { MainThread::Post([&] { lines.push_back("done"); }); }).join();
    EXPECT_TRUE(lines.empty());
    World::The().Frame();
    EXPECT_EQ(lines, (Lines{"done"}));
}

TEST_F(WorldTest, PostedWorkKeepsItsOrder)
{
    const auto post = [&](const char* what, MainThread::When when) {
        MainThread::Post([&lines = lines, what] { lines.push_back(what); }, when);
    };
    Clock::SetStep(12); // the second and the fourth frame have a fixed step
    World::The().Frame();
    post("frame", MainThread::InFrame);
    post("step", MainThread::InFixedStep);
    post("behind it", MainThread::InFrame);
    World::The().Frame();
    EXPECT_EQ(lines, (Lines{"frame", "step", "behind it"}));
    lines.clear();
    post("step", MainThread::InFixedStep);
    post("behind it", MainThread::InFrame);
    World::The().Frame();
    EXPECT_EQ(lines, Lines{});
    World::The().Frame();
    EXPECT_EQ(lines, (Lines{"step", "behind it"}));
}

} // namespace
} // namespace engine
