// The parts of the main interface that can be wrong without anybody seeing it at once.
#include "game/base/timer_manager.h"
#include "game/data/skill_tables.h"
#include "game/gui/testing/window_test.h"
#include "game/skills/flower_windows.h"
#include "game/util/controller_mgr.h"
#include "game/windows/main/buff_info.h"
#include "game/windows/main/game_pad.h"
#include "game/windows/main/other_role_head_info.h"
#include "game/windows/main/pickup_animation.h"
#include "game/windows/main/rocker_wnd.h"
#include "game/windows/main/skill_hot_keys.h"
#include "game/windows/main/sys_msg_window.h"

#include <gtest/gtest.h>

namespace {

TEST(Hud, MonstersWithSeveralBarsCountDown)
{
    constexpr struct {
        int64_t single, most, health;
        int index;
        float fill;
    } kCases[] = {
        {1000, 3500, 3500, 2, 1},    {1000, 3500, 2600, 2, 0.4f}, {1000, 3500, 2000, 1, 1},
        {1000, 3500, 1500, 1, 0.5f}, {1000, 3500, 1, 0, 0.001f},  {1000, 3500, 0, 0, 0},
        {1000, 800, 400, 0, 0.5f},   {1000, 0, 0, 0, 0},          {1000, 3500, 9000, 2, 1},
    };
    for (const auto& one : kCases) {
        const HealthBars bars{one.single, one.most};
        EXPECT_EQ(bars.IndexOf(one.health), one.index) << one.health;
        EXPECT_NEAR(bars.FillOf(one.health), one.fill, 1e-5) << one.health;
    }
}

TEST(Hud, StatesCountDownInTheirLargestUnit)
{
    TimerManager::Instance().g_curTime = 5000;
    BuffDB limited, endless;
    limited.TimeLimit = 1;
    constexpr std::pair<uint32_t, const char*> kCases[] = {{90061, "1D"}, {86399, "23H"}, {3600, "1H"},
                                                           {3599, "59M"}, {59, "59S"},    {0, "0S"}};
    for (const auto& [life, text] : kCases) {
        RoleBuffState state;
        state.BuffLife = life;
        state.BuffStartTime = 5000;
        EXPECT_EQ(BuffTime::Of(state, limited).Text(), text);
        EXPECT_EQ(BuffTime::Of(state, endless).Text(), "∞");
    }
    RoleBuffState over;
    over.BuffLife = 3;
    over.BuffStartTime = 5000 - 9000; // before the clock began anew
    EXPECT_EQ(BuffTime::Of(over, limited).Text(), "0S");
}

TEST(Hud, ScriptsChooseTheKeysOfSkills)
{
    SkillHotKeyMgr& keys = SkillHotKeyMgr::Instance();
    EXPECT_EQ(keys.SlotOf({"1"}), 0);
    EXPECT_EQ(keys.SlotOf({"0", true}), 19);
    for (const char* text : {"CTRL+ALT+Q", "A+B", "Ctrl", "", "+"})
        EXPECT_FALSE(keys.SetHotKeyMap(3, text)) << text;
    EXPECT_FALSE(keys.SetHotKeyMap(30, "Q"));
    EXPECT_FALSE(keys.SetHotKeyMap(-1, "Q"));
    EXPECT_FALSE(keys.UseNewSet());
    for (const char* text : {"ctrl + q", "Q+CTRL"}) {
        EXPECT_TRUE(keys.SetHotKeyMap(29, text));
        EXPECT_EQ(keys.SlotOf({"Q", true}), 29);
    }
}

TEST(Hud, ScriptsConfigureTheGamePad)
{
    PadConfigs::Reset();
    const padRect& rect = PadConfigs::Of(joystick_twin, mode_run).rect;
    EXPECT_EQ(
        PadConfigs::SetConfig(R"({"twin_run":{"rect_config":{"drag_start":10,"enable_w":120.9,"debug_mode":1}}})"), "");
    EXPECT_EQ(rect.drag_start_sq, 100);
    EXPECT_EQ(rect.enable_size.x, 120);
    EXPECT_TRUE(rect.debug_mode);
    constexpr std::pair<const char*, const char*> kFaults[] = {
        {"{}", "Json is null"},
        {"[]", "Json is not object"},
        {R"({"single_run":5})", "single_run 类型不对"},
        {R"({"single_walk":{"game_pad":{"img_scale":"big"}}})", "single_walk=>game_pad=>img_scale 类型不对"},
        {R"({"twin_run":{"rect_config":{"debug_mode":"yes"}}})", "twin_run=>rect_config=>debug_mode 类型不对"},
    };
    for (const auto& [text, fault] : kFaults)
        EXPECT_EQ(PadConfigs::SetConfig(text), fault);
    EXPECT_NE(PadConfigs::SetConfig(R"({"twin_run":{"game_pad":{"img_opacity":300}}})"), "");
    EXPECT_NE(PadConfigs::SetConfig("{"), "");
    PadConfigs::Reset();
}

using Sticks = WindowTest;

// Whatever ends the hold, nobody walks on without a finger.
TEST_F(Sticks, LetGoHoweverTheyEnd)
{
    const std::pair<const char*, std::function<void(RDWndBase&)>> Ends[] = {
        {"released", [this](RDWndBase&) { Up(150, 560); }},
        {"hidden", [](RDWndBase& stick) { stick.SetVisibleM(false); }},
        {"closed", [](RDWndBase& stick) { stick.CloseM(); }},
    };
    const std::function<RDWndBase*()> Kinds[] = {
        [this] { return new RockerWnd("RockerWnd", Desktop()); },
        [this]() -> RDWndBase* {
            auto* pad = new GamePad("GamePad", Desktop());
            pad->SetPosM(0, 720);
            return pad->FindChildM("GamePadLayout_1");
        },
    };
    for (const auto& kind : Kinds)
        for (const auto& [name, end] : Ends) {
            RDWndBase* stick = kind();
            Pass();
            Down(150, 560);
            EXPECT_TRUE(ControllerMgr::Instance().Active()) << name;
            end(*stick);
            Pass();
            Pass();
            EXPECT_FALSE(ControllerMgr::Instance().Active()) << name;
            for (const char* window : {"RockerWnd", "GamePad"})
                if (RDWndBase* left = Desktop()->FindChildM(window))
                    left->CloseM();
            Pass(500); // the next press is no second tap
        }
}

TEST_F(Sticks, PickedUpThingsFlyToTheBag)
{
    auto* layer = new PickupAnimation(Desktop());
    layer->Add(1, 1, 0, {0, 0}, {300, 0});
    EXPECT_EQ(layer->Count(), 0u);
    layer->Add(1, 1, 600, {0, 0}, {300, 0}); // half a second, and it fades for 0.3
    Pass(0);
    Pass(700);
    EXPECT_EQ(layer->Count(), 1u);
    Pass(150);
    EXPECT_EQ(layer->Count(), 0u);
}

struct Notices : SysMsgWindow {
    using SysMsgWindow::SysMsgWindow;
    size_t Shown() const { return m_DrawMessgeList.size(); }
};

TEST_F(Sticks, ARefusalThatStillStandsIsNotRepeated)
{
    auto* const notices = new Notices("Notices", Desktop());
    const auto pass = [&](int milliseconds) {
        for (; milliseconds > 0; milliseconds -= 40)
            Pass();
    };
    for (int i = 0; i < 12; ++i) {
        notices->AddOnce("法力不足!");
        pass(600);
        EXPECT_EQ(notices->Shown(), 1u) << i;
    }
    notices->AddOnce("技能冷却中");
    pass(600);
    EXPECT_EQ(notices->Shown(), 2u);
    pass(5000);
    EXPECT_EQ(notices->Shown(), 0u);
    for (int i = 0; i < 2; ++i) {
        notices->AddContent(SysMsgRec{.action = {"得到", {}}, .name = {"蟹壳", {}}, .number = {"1", {}}});
        notices->AddContent("你获得了 120 点经验");
    }
    pass(2500);
    EXPECT_EQ(notices->Shown(), 4u) << "each is another shell, and more experience";
}

TEST_F(Sticks, NoPetalFallsWhenItsSettingsAreRefused)
{
    EXPECT_THROW(BeginFlower(1, "5#many"), std::invalid_argument);
    EXPECT_FALSE(Desktop()->FindChildM("FlowerWndMagic"));
    EXPECT_TRUE(BeginFlower(1, "5#20"));
    EXPECT_TRUE(Desktop()->FindChildM("FlowerWndMagic"));
}

} // namespace
