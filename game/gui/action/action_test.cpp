/*
 * Moves real windows through actions by hand-made steps of time and reads back their place, scale,
 * angle, opacity and life. A test hands an action to a window or a document to the manager, then
 * calls Step, which updates the one ActionManager; the tests bring no other clock. The first step
 * that an action sees only begins it and its seconds don't count, so tests that need exact times
 * spend a Step(0) first. Curves are checked as plain functions, and documents by the text of their
 * errors, where an empty text means success.
 */
#include "game/gui/action/action_documents.h"

#include "game/gui/testing/window_test.h"

namespace {

using namespace action;

class Actions : public WindowTest {
protected:
    // The fixture keeps a reference and doesn't delete the window itself, so that a test can still
    // ask IsLiveM after an action has closed it.
    Actions() : window(*new RDWndBase("Window", Desktop())) { window.SetPosM(100, 100); }
    static void Step(float seconds) { ActionManager::Instance().update(seconds); }
    // From its first step on.
    void Play(const ActionPtr& action, float seconds)
    {
        // A failed ASSERT leaves Play alone: the missing action isn't run, but the test that
        // called goes on.
        ASSERT_TRUE(action);
        window.runAction(action);
        Step(0);
        Step(seconds);
    }

    RDWndBase& window;
};

TEST_F(Actions, FollowTheirTime)
{
    window.runAction(MoveBy::create(1.f, RDPoint{10, -7}));
    // The 5 seconds belong to the first step and don't count. Half a second later -7 * 0.5 = -3.5
    // is cut to -3, which gives 97. The third step would reach 1.25 s and is held at the end.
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
    // The parts last 0, 0, 1, 0, 1, 1 and 0 seconds, 3 in all. Even a step of no time passes
    // through the first two and begins the eased scaling.
    window.runAction(Sequence::create({call('a'), ScaleTo::create(0.f, 1.5f, 1.5f),
                                       Ease::create(ScaleTo::create(1.f, 1.f, 1.f), "EaseBackOut"), call('b'),
                                       DelayTime::create(1.f), FadeOut::create(1.f), RemoveSelf::create()}));
    Step(0);
    EXPECT_EQ(calls, "a");
    EXPECT_FLOAT_EQ(window.getScaleX(), 1.5f);
    Step(0.7f);
    EXPECT_LT(window.getScaleX(), 1); // beyond its end, and back
    Step(0.3f);
    EXPECT_EQ(calls, "ab");
    EXPECT_FLOAT_EQ(window.getScaleX(), 1);
    // Now 2.5 s in: half of the fade from 255 is 127.5, cut to 127.
    Step(1.5f);
    EXPECT_EQ(window.getOpacity(), 127);
    Step(0.5f);
    EXPECT_FALSE(window.IsLiveM());
}

TEST_F(Actions, MayDoAnythingToTheirWindows)
{
    auto* other = new RDWndBase("Other", Desktop());
    int steps = 0;
    // From within its own update the function closes another window, drops the action that is just
    // running, and adds a new one.
    window.runAction(CallFunc::create([&] {
        other->SafeDelete();
        window.stopAllActions();
        window.runAction(CallFunc::create([&] { ++steps; }));
    }));
    window.runAction(CallFunc::create([&] { steps += 100; })); // never comes
    other->runAction(CallFunc::create([&] { steps += 100; }));
    // The first step runs the outer function. The others give the new action its turn and show
    // that it isn't called twice.
    Step(0);
    Step(0);
    Step(0);
    EXPECT_EQ(steps, 1);
}

TEST_F(Actions, CanBeReversed)
{
    window.setOpacity(40);
    Play(FadeIn::create(1.f), 1);
    EXPECT_EQ(window.getOpacity(), 255);
    const ActionPtr fade = FadeIn::create(1.f);
    window.setOpacity(40);
    Play(fade, 1);
    // The copy starts at 255 and notes that for itself. If both shared one note, the reverse on
    // the next line would end at 255 instead of 40.
    Play(fade->clone(), 1); // begins elsewhere
    Play(fade->reverse(), 1);
    EXPECT_EQ(window.getOpacity(), 40) << "back to where it began";

    const ActionPtr way = Sequence::create({MoveBy::create(1.f, RDPoint{10, 0}), RotateBy::create(1.f, 90.f)});
    Play(way, 2);
    EXPECT_EQ(window.GetPosM(), RDPoint(110, 100));
    // Reversed, the turn comes before the move: after one second the angle is back at 0 while the
    // window still stands at 110.
    Play(way->reverse()->clone(), 1);
    EXPECT_FLOAT_EQ(window.getRotation(), 0);
    EXPECT_EQ(window.GetPosM(), RDPoint(110, 100));
    Step(1);
    EXPECT_EQ(window.GetPosM(), RDPoint(100, 100));
    // MoveTo has no way back, so the sequence around it has none either. Empty lists and lists
    // with a null are refused when made.
    EXPECT_FALSE(Sequence::create({way, MoveTo::create(1.f, RDPoint{0, 0})})->reverse());
    EXPECT_FALSE(Sequence::create({}));
    EXPECT_FALSE(Spawn::create({way, nullptr}));
}

TEST_F(Actions, TurnTheShorterWay)
{
    // From 350 to 10 is -340, made +20, which ends at 370. From -90 to 180 is 270, made -90, which
    // ends at -180. 720 is first reduced to 0 and needs no turn.
    for (const auto& [from, to, end] : {std::tuple{350.f, 10.f, 370.f}, {-90.f, 180.f, -180.f}, {720.f, 0.f, 0.f}}) {
        window.setRotation(from);
        Play(RotateTo::create(1.f, to), 1);
        EXPECT_FLOAT_EQ(window.getRotation(), end) << from;
    }
}

TEST_F(Actions, RepeatEachOther)
{
    // 4.96 s are 5.51 rounds of 0.9 s: 50 pixels from five whole rounds and 5.1, cut to 5, from
    // the sixth.
    Play(Repeat::create(MoveBy::create(0.9f, RDPoint{10, 0}), 9), 4.96f);
    EXPECT_EQ(window.GetPosM().x, 155);
    // 8.11 s in all, just past the 8.1 s of nine rounds.
    Step(3.15f);
    EXPECT_EQ(window.GetPosM().x, 190) << "the last round, too";
    Step(1);
    EXPECT_EQ(window.GetPosM().x, 190);

    int calls = 0, others = 0;
    const ActionPtr call = CallFunc::create([&] { ++calls; });
    // Rounds without length are limited to 1000 a step, so 2500 need three steps. The single call
    // beside them must come once, though the Spawn is updated again while the Repeat has rounds
    // left.
    window.runAction(Spawn::create({Repeat::create(call, 2500), CallFunc::create([&] { ++others; })}));
    for (const int expected : {1000, 2000, 2500, 2500}) {
        Step(0.1f);
        EXPECT_EQ(calls, expected);
    }
    EXPECT_EQ(others, 1);
    // The largest count must not hold up a step: 1000 more calls on top of the 2500, then it
    // waits.
    window.runAction(Repeat::create(call, 0xffffffff));
    Step(0.1f);
    EXPECT_EQ(calls, 3500);
    window.stopAllActions();

    window.SetPosM(0, 0);
    window.runAction(RepeatForever::create(MoveBy::create(1.f, RDPoint{100, 0})));
    // The first of the six steps doesn't count, so 1.5 s pass: one round of 100 pixels and half of
    // the next.
    for (int i = 0; i < 6; ++i)
        Step(0.3f);
    EXPECT_EQ(window.GetPosM().x, 150) << "rounds don't lose time";
    window.stopAllActions();
}

TEST(Easing, MeetsItsValues)
{
    // At the beginning, in the middle, at the end.
    const std::map<std::string_view, std::array<float, 3>> cases = {
        {"EaseExponentialIn", {0, 0.03025f, 0.999f}},
        {"EaseExponentialOut", {0, 0.96875f, 1}},
        {"EaseSineIn", {0, 0.29289f, 1}},
        {"EaseSineOut", {0, 0.70711f, 1}},
        {"EaseBounceIn", {0, 0.23438f, 1}},
        {"EaseBounceOut", {0, 0.76563f, 1}},
        {"EaseBackIn", {0, -0.0876975f, 1}},
        {"EaseBackOut", {0, 1.0876975f, 1}},
        {"EaseQuadraticActionIn", {0, 0.25f, 1}},
        {"EaseQuadraticActionOut", {0, 0.75f, 1}},
        {"EaseCubicActionIn", {0, 0.125f, 1}},
        {"EaseCubicActionOut", {0, 0.875f, 1}},
        {"EaseQuarticActionIn", {0, 0.0625f, 1}},
        {"EaseQuarticActionOut", {0, 0.9375f, 1}},
        {"EaseQuinticActionIn", {0, 0.03125f, 1}},
        {"EaseQuinticActionOut", {0, 0.96875f, 1}},
        {"EaseCircleActionIn", {0, 0.13397f, 1}},
        {"EaseCircleActionOut", {0, 0.86603f, 1}},
        {"EaseIn", {0, 0.25f, 1}}, // with rate 2
        {"EaseOut", {0, 0.70711f, 1}},
        {"EaseElasticIn", {0, -0.015625f, 1}}, // with period 0.3
        {"EaseElasticOut", {0, 1.015625f, 1}},
        {"EaseBezierAction", {0, 0.5f, 1}}, // with 0, 0, 1, 1
    };
    // Adding or removing a kind has to change this number, too.
    EXPECT_EQ(EaseKind::All().size(), 34u);
    for (const EaseKind& kind : EaseKind::All()) {
        const auto expected = cases.find(kind.name);
        // A kind without a row above must pass through 0.5 in the middle.
        const std::array<float, 3> values = expected == cases.end() ? std::array{0.f, 0.5f, 1.f} : expected->second;
        const EaseParams params = kind.numbers == EaseKind::Rate     ? EaseParams{2}
                                  : kind.numbers == EaseKind::Bezier ? EaseParams{0, 0, 1, 1}
                                                                     : EaseParams{};
        // The times are 0, 0.5 and 1. The tolerance makes up for the rounding of the expected
        // values.
        for (size_t i = 0; i < 3; ++i)
            EXPECT_NEAR(kind.curve(float(i) / 2, params), values[i], 2e-5f) << kind.name << " at " << i;
        // Ease::reverse finds its curve by this name, and would answer none if no kind had it.
        EXPECT_TRUE(EaseKind::Find(kind.reverse)) << kind.name;
    }
    // A rate of 2 goes back as 1 / 2.
    EXPECT_EQ(EaseKind::Find("EaseIn")->ReverseOf({2})[0], 0.5f);
    EXPECT_NEAR(tweenfunc::tweenTo(0.5f, 10000), 0.5f, 1e-6f);
    EXPECT_NEAR(tweenfunc::tweenTo(0.5f, 4), 0.25f, 1e-6f);
    // Four points as x, y pairs. At time 1 the curve has to give exactly 1, not nearly.
    const float curve[] = {0, 0, 0.25f, 0.1f, 0.25f, 1, 1, 1};
    EXPECT_EQ(tweenfunc::customEase(1, curve), 1);
}

TEST_F(Actions, ComeFromDocuments)
{
    // Answers the error's text, which is empty when the action was taken.
    const auto run = [&](std::string_view document) {
        return ActionManager::Instance().addAction(document, window).Error();
    };
    // Places are cut to whole pixels, 10.9 to 10 and -3.5 to -3, hence 110 and 97 below.
    // RemoveSelf takes no time, so its Duration isn't looked at, even as a string.
    EXPECT_EQ(run(R"({"Actions": {
        "in": {"Action": "MoveBy", "Duration": 1, "PositionX": 10.9, "PositionY": -3.5, "Ease": "EaseBounceOut"},
        "out": {"Action": "FadeOut", "Duration": 1}, "close": {"Action": "RemoveSelf", "Duration": "x"},
        "all": {"Action": "Sequence", "Tags": ["in", "out", "close"]}}, "RunAction": {"Tag": "t", "Run": "all"}})"),
              "");
    EXPECT_TRUE(ActionManager::Instance().getActionByTag("t", &window));
    Step(0);
    Step(1);
    EXPECT_EQ(window.GetPosM(), RDPoint(110, 97));
    // The first action still runs under this tag on the same window, so the second is refused and
    // the fade goes on undisturbed.
    EXPECT_EQ(run(R"({"Actions": {"m": {"Action": "Show"}}, "RunAction": {"Tag": "t", "Run": "m"}})"),
              "[RunAction] Tag:(t) already exist");
    Step(0.5f);
    EXPECT_EQ(window.getOpacity(), 127);
    Step(0.5f);
    EXPECT_FALSE(window.IsLiveM());
}

TEST_F(Actions, DocumentsSayWhatIsWrongWithThem)
{
    Serialization& documents = Serialization::Instance();
    // Registered for the cases below. One of them expects a clash with this name, and the last two
    // show that a document can run it only after importing it.
    EXPECT_EQ(documents.addGlobalAction(R"({"Actions": {"shared": {"Action": "Hide"}}})").Error(), "");
    const auto entry = [](std::string_view text) {
        return R"({"Actions": {"m": )" + std::string(text) + R"(}, "RunAction": {"Tag": "t", "Run": "m"}})";
    };
    // The texts have to match in full. What is found first is reported: the document with unknown
    // Imports has no RunAction either, but hears of its Imports. Of the EaseParams five are looked
    // at, so "x" at index 4 is an error and at index 5 isn't.
    const std::pair<std::string, const char*> cases[] = {
        {"", "Json is empty"},
        {"[]", "Json is not object"},
        {"{}", "[RunAction] is null"},
        {R"({"Imports": ["a", "b"]})", R"([Imports] The ["a" "b" ] not exist in GlobalTags)"},
        {R"({"Actions": {"shared": {"Action": "Hide"}}})", R"([Actions] The ["shared" ] duplicate with GlobalTags)"},
        {R"({"Actions": {"m": 5}})", "[Actions(1)] is not object"},
        {entry("{}"), "[Actions(m)] Action is null"},
        {entry(R"({"Action": "Jump"})"), "[Actions(m)] Action(Jump) is not supported"},
        {entry(R"({"Action": "MoveBy", "Duration": "0.5"})"), "[Actions(m)] Action(MoveBy) Duration is not number"},
        {entry(R"({"Action": "MoveBy", "Ease": "Fast"})"), "[Actions(m)] Ease(Fast) is not supported"},
        {entry(R"({"Action": "MoveBy", "Ease": "EaseIn", "EaseParams": [2, 0, 0, 0, "x"]})"),
         "[Actions(m)] Ease(EaseIn) EaseParams(4) is not float"},
        {entry(R"({"Action": "MoveBy", "Ease": "EaseIn", "EaseParams": [2, 0, 0, 0, 0, "x"]})"), ""},
        {entry(R"({"Action": "Sequence", "Tag": "gone"})"), "Tag:(gone) is not exist"},
        {entry(R"({"Action": "Repeat", "Tag": "m", "Times": 2})"), "Tag:(m) names itself"},
        {entry(R"({"Action": "Repeat", "Tag": "m"})"), "[Actions(m)] Action(Repeat) Times is null"},
        {R"({"Imports": ["shared"], "RunAction": {"Tag": "t", "Run": "shared"}})", ""},
        {R"({"RunAction": {"Tag": "t", "Run": "shared"}})", "[RunAction] Run(shared) not exist"},
    };
    for (const auto& [document, error] : cases)
        EXPECT_EQ(documents.addAction(document).Error(), error) << document;
    // Only the beginning is compared, as the parser's own words follow it.
    EXPECT_TRUE(documents.addAction("{").Error().starts_with("Json parse error. "));
}

} // namespace
