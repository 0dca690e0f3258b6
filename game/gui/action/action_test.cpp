#include "game/gui/action/action.h"

#include "game/gui/testing/window_test.h"

namespace {

using namespace action;

class Actions : public WindowTest {
protected:
    Actions() : window(*new RDWndBase("Window", Desktop())) { window.SetPosM(100, 100); }
    static void Step(float seconds) { ActionManager::Instance().update(seconds); }

    RDWndBase& window;
};

TEST_F(Actions, FollowTheirTime)
{
    window.runAction(MoveBy::create(1.f, RDPoint{10, -7}));
    const struct {
        float seconds;
        RDPoint place;
    } steps[] = {{5, {100, 100}}, {0.5f, {105, 97}}, {0.75f, {110, 93}}, {1, {110, 93}}};
    for (const auto& [seconds, place] : steps) {
        Step(seconds);
        EXPECT_EQ(window.GetPosM(), place);
    }
}

TEST_F(Actions, RunOneAfterTheOther)
{
    std::string calls;
    const auto call = [&](char name) { return CallFunc::create([&calls, name] { calls += name; }); };
    window.runAction(Sequence::create({call('a'), ScaleTo::create(0.f, 1.5f, 1.5f),
                                       Ease::create(ScaleTo::create(1.f, 1.f, 1.f), backEaseOut), call('b'),
                                       DelayTime::create(1.f), FadeOut::create(1.f), RemoveSelf::create()}));
    Step(0);
    EXPECT_EQ(calls, "a");
    EXPECT_FLOAT_EQ(window.getScaleX(), 1.5f);
    Step(0.7f);
    EXPECT_LT(window.getScaleX(), 1); // beyond its end, and back
    Step(0.3f);
    EXPECT_EQ(calls, "ab");
    EXPECT_FLOAT_EQ(window.getScaleX(), 1);
    Step(1.5f);
    EXPECT_EQ(window.getOpacity(), 127);
    Step(0.5f);
    EXPECT_FALSE(window.IsLiveM());
}

TEST_F(Actions, MayDoAnythingToTheirWindows)
{
    auto* other = new RDWndBase("Other", Desktop());
    int steps = 0;
    window.runAction(CallFunc::create([&] {
        other->SafeDelete();
        window.stopAllActions();
        window.runAction(CallFunc::create([&] { ++steps; }));
    }));
    window.runAction(CallFunc::create([&] { steps += 100; })); // never comes
    other->runAction(CallFunc::create([&] { steps += 100; }));
    Step(0);
    Step(0);
    Step(0);
    EXPECT_EQ(steps, 1);
}

} // namespace
