// Windows as their users and scripts know them: presses, closing, order, timers, effects. Above all: any listener may
// close or delete anything at any time.
#include "game/gui/wnd_base.h"
#include "game/script/testing/script_spy.h"

#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/gui_tuning.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/testing/chaos.h"
#include "game/gui/ui_manager.h"
#include "game/index/font_config.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"

#include <gmock/gmock.h>

#include <optional>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Windows : UIManager {
    using UIManager::OnUpdate;
};

struct WndBaseTest : testing::Test {
    WndBaseTest()
    {
        engine::Clock::SetStep(34);
        engine::Screen::Report({1280, 720}, {1280, 720}, 96);
        AppDelegate::Init();
        manager.emplace();
        manager->Open();
        desktop = manager->GetDeskTopM();
        Frame();
    }
    ~WndBaseTest() override
    {
        manager.reset();
        engine::World::End();
    }

    // What a frame does, with both passes in it.
    void Frame(int count = 1)
    {
        for (int i = 0; i < 2 * count; ++i) {
            engine::World::The().Frame();
            manager->OnUpdate();
        }
    }
    RDWndBase* Add(const char* ID, RDWndBase* parent, int x, int y, int width, int height, uint32_t flags = 0)
    {
        auto* window = new RDWndBase(ID, parent, flags);
        window->SetPosM(x, y);
        window->SetSizeM(width, height);
        return window;
    }
    bool Post(int msg, float x, float y, int finger = 0, uint32_t flags = 0)
    {
        return manager->PostMessageM(msg, flags, x, y, finger);
    }
    // Notes each of these events by its number.
    void Listen(RDWndBase& window, std::initializer_list<int> events)
    {
        for (const int event : events)
            window.SetEventM(event, [this, event](EventDataD&) { heard.push_back(event); });
    }

    std::optional<Windows> manager;
    RDWndBase* desktop;
    std::vector<int> heard;
};

} // namespace

// ---- Closing and deleting from within

namespace {

struct Deed {
    const char* name;
    void (*run)(RDWndBase& button);
};

const Deed kDeeds[] = {
    {"CloseSelf", [](RDWndBase& button) { button.CloseM(); }},
    {"DeleteSelf", [](RDWndBase& button) { button.SafeDelete(); }},
    {"CloseParent", [](RDWndBase& button) { button.GetParentM()->CloseM(); }},
    {"DeleteParent", [](RDWndBase& button) { button.GetParentM()->SafeDelete(); }},
    {"CloseAll", [](RDWndBase&) { RDWndBase::RDGetWndDeskTop()->CloseAllChildM(); }},
    {"DeleteAll",
     [](RDWndBase&) {
         while (RDWndBase* window = RDWndBase::RDGetWndDeskTop()->GetChildM(0))
             window->SafeDelete();
     }},
    {"ReplaceParent",
     [](RDWndBase& button) { new RDWndBase(button.GetParentM()->GetIDM(), button.GetParentM()->GetParentM()); }},
    {"ReplaceSelf", [](RDWndBase& button) { new RDWndBase(button.GetIDM(), button.GetParentM()); }},
};

const int kEvents[] = {mouse_lbDown,      mouse_lbUp,
                       mouse_lbClick,     mouse_lbDbClick,
                       mouse_rbDown,      mouse_rbUp,
                       mouse_rbClick,     mouse_rbDbClick,
                       mouse_move,        mouse_wheel,
                       mouse_in,          mouse_out,
                       wnd_visible,       wnd_enable,
                       wnd_active,        wnd_move,
                       key_down,          key_up,
                       wnd_close,         wnd_destroy,
                       wndtips_initilize, 0 /* its timer */};

} // namespace

struct ClosingFromWithin : WndBaseTest, testing::WithParamInterface<Deed> {
    void Try(int event, bool byScript);
};

TEST_P(ClosingFromWithin, LeavesTheOthersWhole)
{
    for (const int event : kEvents)
        for (const bool byScript : {false, true}) {
            SCOPED_TRACE(fmt::format("event {}{}", event, byScript ? " by a script" : ""));
            Try(event, byScript);
            desktop->CloseAllChildM();
            Frame();
            heard.clear();
        }
}

// Everything that can happen to a button happens, whether it is still there or not.
void ClosingFromWithin::Try(int event, bool byScript)
{
    RDWndBase* scroller = Add("Scroller", desktop, 100, 100, 300, 300, flg_wndBase_useBkBuffer | flg_wndBase_autoTop);
    RDWndBase* dialog = Add("Dialog", scroller, 10, 10, 200, 200);
    RDWndBase* button = Add("Button", dialog, 10, 10, 100, 100);
    Add("Neighbour", dialog, 120, 10, 50, 50);
    Add("Inner", button, 5, 5, 10, 10)->SetCanRevMsg(false);
    Add("Other", desktop, 600, 100, 100, 100);
    button->SetTipInfo(R"([{"type": "text", "info": "about it"}])");
    Frame();

    int runs = 0;
    const WndRef target = button;
    std::vector<std::unique_ptr<ScriptSpy>> spies;
    const auto run = [&] {
        if (++runs == 1)
            if (RDWndBase* window = target.Get(); window && window->GetParentM())
                GetParam().run(*window);
    };
    if (event == 0) {
        button->AddTimer(1, 0, [&](int) { run(); });
    } else if (byScript) {
        for (const char* function : {"first", "second", "third"})
            spies.push_back(std::make_unique<ScriptSpy>(function, [&](int) { run(); }));
        button->RegistScriptEvent(event, "first");
        button->RegistScriptEvent(event, "second");
        button->NewRegistScriptEvent(event, "third", "param");
    } else {
        button->SetEventM(event, [&](EventDataD&) { run(); });
    }

    const auto change = [&](auto call) {
        if (RDWndBase* window = target.Get())
            call(*window);
    };
    Frame();
    Post(LBUTTONDOWN, 150, 150);
    Post(MOUSEMOVE, 153, 152);
    Post(LBUTTONUP, 153, 152);
    Post(LBUTTONDBLCLK, 150, 150);
    Post(RBUTTONDOWN, 150, 150);
    Post(RBUTTONUP, 150, 150);
    Post(RBUTTONDBLCLK, 150, 150);
    Post(LBUTTONDOWN, 150, 150, 1);
    Post(MOUSEWHEEL, 150, 150);
    Post(MOUSEMOVE, 150, 190, 1); // far enough to scroll
    Post(LBUTTONUP, 150, 190, 1);
    Post(MOUSEMOVE, 650, 150, 2);
    Frame();
    change([&](RDWndBase& window) { manager->SetActiveWndM(&window); });
    Post(KEYDOWN, 0, 0, 0, 'A');
    Post(KEYUP, 0, 0, 0, 'A');
    change([](RDWndBase& window) { window.SetEnableM(true); });
    change([](RDWndBase& window) { window.SetVisibleM(true); });
    change([](RDWndBase& window) { window.WindowsMovedM(); });
    Frame();
    if (event == wnd_destroy) // a closed window's code hears no more
        change([](RDWndBase& window) { window.SafeDelete(); });
    change([](RDWndBase& window) { window.CloseM(); });
    Frame(2);

    EXPECT_GE(runs, 1) << "the event never came";
    EXPECT_EQ(target.Get(), nullptr);
    // What is left is a desktop that works.
    Listen(*Add("Fresh", desktop, 0, 0, 50, 50), {mouse_lbClick});
    Frame();
    Post(LBUTTONDOWN, 20, 20);
    Post(LBUTTONUP, 20, 20);
    EXPECT_THAT(heard, ElementsAre(mouse_lbClick));
}

INSTANTIATE_TEST_SUITE_P(Windows, ClosingFromWithin, testing::ValuesIn(kDeeds),
                         [](const auto& info) { return std::string(info.param.name); });

// ---- Anything at any time

TEST_F(WndBaseTest, HandlersMayDoAnythingAtAnyTime)
{
    constexpr int kSeeds = 40, kFrames = 60;
    constexpr int kMessages[] = {LBUTTONDOWN, LBUTTONUP, MOUSEMOVE, MOUSEWHEEL, RBUTTONDOWN, RBUTTONUP, KEYDOWN, KEYUP};
    for (uint32_t seed = 1; seed <= kSeeds; ++seed) {
        SCOPED_TRACE(seed);
        Chaos chaos(*desktop, kEvents, seed);
        for (int i = 0; i < kFrames; ++i) {
            chaos.Open();
            for (int j = 0; j < 4; ++j)
                Post(kMessages[chaos.Number(std::size(kMessages))], float(chaos.Number(800)), float(chaos.Number(700)),
                     chaos.Number(3), uint32_t(chaos.Number(60) - 30));
            chaos.Deed();
            Frame();
        }
    }
    Listen(*Add("Fresh", desktop, 0, 0, 50, 50), {mouse_lbClick});
    Frame();
    Post(LBUTTONDOWN, 20, 20);
    Post(LBUTTONUP, 20, 20);
    EXPECT_THAT(heard, ElementsAre(mouse_lbClick));
}

TEST_F(WndBaseTest, AWindowThatCantBeMadeLeavesNoTrace)
{
    struct Broken : RDWndBase {
        explicit Broken(RDWndBase* parent) : RDWndBase("Broken", parent)
        {
            new RDWndBase("Inside", this);
            throw std::runtime_error("no layout");
        }
    };
    EXPECT_THROW(new Broken(desktop), std::runtime_error);
    EXPECT_EQ(desktop->FindChildM("Broken"), nullptr);
    EXPECT_EQ(desktop->GetChildCount(), 0);
    Frame(2);
}

// ---- The tree

TEST_F(WndBaseTest, NamesArePassedOnToWhoeverTakesThem)
{
    RDWndBase* parent = Add("Parent", desktop, 0, 0, 300, 300);
    RDWndBase* old = Add("Btn", parent, 0, 0, 10, 10);
    Listen(*old, {wnd_close});
    Frame();
    RDWndBase* fresh = Add("Btn", parent, 0, 0, 10, 10);
    EXPECT_EQ(old->GetIDM(), "Btn_" + std::to_string(fresh->GetGUIID()));
    EXPECT_FALSE(old->IsLiveM());
    EXPECT_THAT(heard, ElementsAre(wnd_close));
    EXPECT_EQ(parent->FindChildM("Btn"), fresh);
    EXPECT_EQ(parent->GetChildCount(), 2); // the closed one is deleted later
    EXPECT_EQ(parent->GetChildM(0), old);  // the new one joins later
    Frame();
    EXPECT_EQ(parent->GetChildCount(), 1);
    EXPECT_EQ(parent->GetChildM(0), fresh);

    // A live sibling keeps its place, but is found by that name no more, and takes none with it when it goes.
    RDWndBase* other = Add("Other", parent, 0, 0, 10, 10);
    Frame();
    other->SetIDM("Btn");
    EXPECT_EQ(parent->FindChildM("Btn"), other);
    EXPECT_EQ(parent->FindChildM("Other"), nullptr);
    fresh->CloseM();
    Frame();
    EXPECT_EQ(parent->FindChildM("Btn"), other);
    EXPECT_EQ(desktop->GetChildM("Parent\\Btn"), other);
    EXPECT_EQ(desktop->GetChildM("Parent\\Gone\\Btn"), nullptr);
    EXPECT_EQ(parent->GetChildM(1), nullptr);
}

TEST_F(WndBaseTest, WhoMovedOnOutlivesTheParentThatDrewHim)
{
    RDWndBase* const old = Add("Old", desktop, 0, 0, 300, 300);
    Frame();
    RDWndBase* const guest = Add("Guest", old, 0, 0, 10, 10);
    guest->SetViewParent(old, 1);
    old->DelChildFromListM("Guest");
    guest->SetParentM(desktop);
    ASSERT_TRUE(desktop->AddChildM(guest));
    Frame();
    const engine::Ref<engine::ui::Box> box = guest->transform;
    old->SafeDelete();
    Frame(2);
    EXPECT_TRUE(box);
}

TEST_F(WndBaseTest, SizeAndHitsFollowTheContent)
{
    RDWndBase* parent = Add("Parent", desktop, 50, 60, 10, 10);
    EXPECT_TRUE(parent->PtInWindowM(0, 0));
    EXPECT_FALSE(parent->PtInWindowM(10, 5));
    EXPECT_FALSE(parent->PtInWindowM(5, -1));

    Add("Shown", parent, 5, 5, 10, 20);
    Add("Hidden", parent, 100, 100, 10, 10)->SetVisibleM(false);
    parent->CalSize();
    EXPECT_EQ(parent->GetSizeM(), (RDSize{15, 20 + 5}));

    parent->SetWndOffset(-20, 0);
    parent->SetWndViewPortSize(50, 40);
    EXPECT_TRUE(parent->PtInWindowM(60, 10));
    EXPECT_FALSE(parent->PtInWindowM(75, 10));
    EXPECT_EQ(parent->FindChildM("Shown")->GetPosInScreenM(1, 1), (RDPoint{50 - 20 + 5 + 1, 60 + 5 + 1}));

    parent->setActionActive(true);
    parent->setScaleX(0);
    EXPECT_FALSE(parent->PtInWindowM(60, 10));
}

// ---- Presses

TEST_F(WndBaseTest, PressesBelongToTheirFinger)
{
    RDWndBase* button = Add("Button", desktop, 100, 100, 50, 50);
    RDWndBase* second = Add("Second", desktop, 200, 100, 50, 50);
    Listen(*button, {mouse_lbDown, mouse_lbUp, mouse_lbClick, mouse_rbUp, mouse_rbClick});
    Frame();

    EXPECT_FALSE(Post(LBUTTONDOWN, 110, 110, 3));
    EXPECT_TRUE(button->GetActiveM());
    EXPECT_TRUE(Post(LBUTTONDOWN, 110, 110, 4)); // another finger has it
    EXPECT_FALSE(Post(LBUTTONDOWN, 210, 110, 4));
    Post(LBUTTONUP, 120, 120, 3);
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(mouse_lbDown, mouse_lbClick, mouse_lbUp));
    EXPECT_EQ(second->GetTouchID(), 4);
    Post(LBUTTONUP, 600, 600, 4);
    EXPECT_EQ(second->GetTouchID(), -1);

    Post(LBUTTONDOWN, 110, 110);
    Post(LBUTTONUP, 600, 600); // outside there is no click
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(mouse_lbDown, mouse_lbUp));

    for (const float away : {3.f, 4.f}) {
        Post(RBUTTONDOWN, 110, 110);
        Post(RBUTTONUP, 110 + away, 110);
    }
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(mouse_rbClick, mouse_rbUp, mouse_rbUp));

    button->SetEnableM(false);
    Post(LBUTTONDOWN, 110, 110);
    EXPECT_EQ(button->GetTouchID(), 0); // it keeps others off all the same
    Post(LBUTTONUP, 110, 110);
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_TRUE(Post(LBUTTONDOWN, 600, 600)); // for the scene
    EXPECT_TRUE(manager->RDTouchOnTheScene(LBUTTONDOWN, 0, 600, 600, 1));
    EXPECT_FALSE(manager->RDTouchOnTheScene(LBUTTONDOWN, 0, 110, 110, 1));
}

// Whatever a tap opens or closes, at its place or elsewhere, a second one right after it was meant for the same.
TEST_F(WndBaseTest, TheSecondOfTwoTapsIsForWhatTheFirstHasChanged)
{
    Listen(*Add("Below", desktop, 100, 100, 50, 50), {mouse_lbClick});
    RDWndBase* const above = Add("Above", desktop, 100, 100, 50, 50);
    above->SetOnPress([above](EventDataD&) { above->CloseM(); });
    Frame();
    const auto tap = [this](float x) {
        const bool isForScene = Post(LBUTTONDOWN, x, 110);
        Post(LBUTTONUP, x, 110);
        Frame();
        return isForScene;
    };
    tap(110);
    tap(112);
    EXPECT_THAT(heard, IsEmpty());
    tap(140); // another aim
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(mouse_lbClick));
    tap(140); // nothing has changed since
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(mouse_lbClick));

    RDWndBase* const elsewhere = Add("Elsewhere", desktop, 400, 400, 50, 50);
    tap(140);
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(mouse_lbClick)) << "it comes and goes by itself";
    EXPECT_TRUE(tap(155)) << "only an edge lies between them";
    tap(140);
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(mouse_lbClick));
    elsewhere->SetIsESCClose(true);
    tap(140);
    EXPECT_THAT(heard, IsEmpty());
    Frame(10);
    tap(140);
    EXPECT_THAT(heard, ElementsAre(mouse_lbClick));

    Post(LBUTTONDOWN, 140, 110);
    Frame(10);
    Post(LBUTTONUP, 140, 110);
    heard.clear();
    elsewhere->CloseM();
    tap(140);
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(mouse_lbClick)) << "it was held, not tapped";

    RDWndBase* const left = Add("Left", desktop, 400, 400, 50, 50);
    left->SetIsESCClose(true);
    Frame(10);
    Post(LBUTTONDOWN, 140, 110);
    Post(MOUSEMOVE, 140, 190);
    left->CloseM();
    Post(LBUTTONUP, 140, 190);
    tap(140);
    EXPECT_THAT(heard, ElementsAre(mouse_lbClick)) << "it was dragged, as the stick is";

    RDWndBase* const last = Add("Last", desktop, 600, 100, 50, 50);
    last->SetOnPress([last](EventDataD&) { last->CloseM(); });
    Frame();
    tap(610);
    engine::Clock::SetStep(2000); // he tapped while the phone was busy
    Frame();
    engine::Clock::SetStep(34);
    EXPECT_FALSE(tap(610)) << "the player would walk there";
    Frame(10);
    EXPECT_TRUE(tap(610));

    RDWndBase* const covered = Add("Covered", desktop, 200, 100, 50, 50, flg_wndBase_autoTop);
    covered->SetIsESCClose(true);
    Listen(*covered, {mouse_lbClick});
    Add("Beside", desktop, 260, 100, 50, 50)->SetIsESCClose(true);
    Frame(10);
    heard.clear();
    tap(210);
    tap(210);
    EXPECT_THAT(heard, ElementsAre(mouse_lbClick, mouse_lbClick)) << "it has only come up";
}

TEST_F(WndBaseTest, TapsStandForOtherButtonsWhereAWindowAsksForIt)
{
    RDWndBase* row = Add("Row", desktop, 100, 100, 50, 50);
    Listen(*row, {mouse_lbClick, mouse_lbUp, mouse_lbDbClick, mouse_rbUp, mouse_rbClick});
    Frame();
    const auto tap = [&](uint32_t milliseconds, float moved = 0) {
        Post(LBUTTONDOWN, 110, 110);
        TimerManager::Instance().g_curTime += milliseconds;
        Post(LBUTTONUP, 110 + moved, 110);
        return std::exchange(heard, {});
    };
    const auto click = ElementsAre(mouse_lbClick, mouse_lbUp);
    for (const int kinds : {0, int(RDWndBase::LongTap), int(RDWndBase::DoubleTap)}) {
        row->TakeTouches(kinds);
        TimerManager::Instance().g_curTime += 1000;
        EXPECT_THAT(tap(10), click);
        if (kinds == RDWndBase::DoubleTap)
            EXPECT_THAT(tap(10), ElementsAre(mouse_lbClick, mouse_lbUp, mouse_lbDbClick));
        else
            EXPECT_THAT(tap(10), click);
        EXPECT_THAT(tap(10), click) << "a third one begins anew";
        if (kinds == RDWndBase::LongTap)
            EXPECT_THAT(tap(600), ElementsAre(mouse_rbClick, mouse_rbUp));
        else
            EXPECT_THAT(tap(600), click);
        EXPECT_THAT(tap(600, 30), click) << "that was a drag";
    }
}

TEST_F(WndBaseTest, PointerIsInTheInnermostWindowAndThoseAroundIt)
{
    RDWndBase* outer = Add("Outer", desktop, 100, 100, 200, 200);
    RDWndBase* inner = Add("Inner", outer, 50, 50, 50, 50);
    std::vector<std::string> told;
    for (RDWndBase* window : {outer, inner}) {
        window->SetOnMouseIn([&](EventDataD& data) { told.push_back("in " + data.sender->GetIDM()); });
        window->SetOnMouseOut([&](EventDataD& data) { told.push_back("out " + data.sender->GetIDM()); });
    }
    Frame();
    for (const float x : {110.f, 160.f, 110.f, 600.f}) {
        Post(LBUTTONDOWN, x, 160);
        Post(LBUTTONUP, x, 160);
    }
    EXPECT_THAT(told, ElementsAre("in Outer", "in Inner", "out Inner", "out Outer"));
}

// ---- Drags

namespace {

struct Dragged : RDWndBase {
    using RDWndBase::RDWndBase;
    bool DragM(uint32_t, RDPoint, int) override { return ++drags, false; }
    bool DragWheelM(uint32_t, RDPoint, int) override { return ++scrolls, false; }
    bool ItemCtrlLButtonUpM(uint32_t, RDPoint, int) override { return ++lost, false; }
    bool DoHookDrag(RDWndBase&) override { return takesDrops; }
    int drags = 0, scrolls = 0, lost = 0;
    bool takesDrops = true;
};

} // namespace

TEST_F(WndBaseTest, VerticalDragBecomesTheScrollersOwn)
{
    auto* scroller = new Dragged("Scroller", desktop, flg_wndBase_useBkBuffer);
    scroller->SetPosM(100, 100);
    scroller->SetSizeM(200, 200);
    auto* button = new Dragged("Button", scroller);
    button->SetSizeM(100, 100);
    Listen(*button, {mouse_lbClick, mouse_lbUp});
    Frame();
    Post(LBUTTONDOWN, 150, 150);
    Post(MOUSEMOVE, 150, 140);
    EXPECT_EQ(scroller->scrolls, 0);
    Post(MOUSEMOVE, 150, 139);
    EXPECT_EQ(scroller->scrolls, 1);
    EXPECT_EQ(button->lost, 1);
    EXPECT_EQ(scroller->GetTouchID(), 0);
    Post(MOUSEMOVE, 150, 130);
    EXPECT_EQ(scroller->scrolls, 2);
    Post(LBUTTONUP, 150, 130);
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_EQ(scroller->GetTouchID(), -1);
}

TEST_F(WndBaseTest, WheelInTheCornerTakesDragsThatTurn)
{
    auto* wheel = new Dragged("Wheel", desktop);
    wheel->SetPosM(1000, 440);
    wheel->SetSizeM(280, 280);
    wheel->SetPenetratType(PenetratTurn);
    auto* button = new Dragged("Button", wheel);
    button->SetPosM(150, 150);
    button->SetSizeM(60, 60);
    Frame();
    Post(LBUTTONDOWN, 1180, 620);
    Post(MOUSEMOVE, 1180, 600); // 5 degrees
    EXPECT_EQ(button->GetTouchID(), 0);
    Post(MOUSEMOVE, 1180, 580); // 9 degrees
    EXPECT_EQ(button->GetTouchID(), -1);
    EXPECT_EQ(wheel->GetTouchID(), 0);
    EXPECT_EQ(wheel->drags, 1);
    Post(LBUTTONUP, 1180, 580);

    button->SetWndParam(RDWndBase::kKeepsItsDrags);
    Post(LBUTTONDOWN, 1180, 620);
    Post(MOUSEMOVE, 1180, 580);
    EXPECT_EQ(button->drags, 1);
    EXPECT_EQ(button->GetTouchID(), 0);
}

TEST_F(WndBaseTest, DropsGoToWhoTakesThem)
{
    auto* bag = new Dragged("Bag", desktop);
    bag->SetSizeM(200, 200);
    RDWndBase* cell = Add("Cell", bag, 0, 0, 50, 50);
    Listen(*cell, {mouse_lbUp});
    RDWndBase::RegDragHookWnd(bag);
    Frame();
    for (const bool takes : {true, false}) {
        bag->takesDrops = takes;
        Post(LBUTTONDOWN, 20, 20);
        Post(LBUTTONUP, 20, 20);
        EXPECT_EQ(std::exchange(heard, {}).size(), takes ? 0u : 1u);
    }
    // A thing that nobody takes goes back; a deleted hook is asked no more.
    RDWndBase* elsewhere = Add("Elsewhere", desktop, 300, 0, 50, 50);
    Listen(*elsewhere, {mouse_lbUp});
    Frame();
    ItemGUIDataCL item;
    item.ItemGUID = 200000;
    item.ImageID = 1900100100;
    MouseManager::Instance().SetMouseGUIItem(&item);
    Post(LBUTTONDOWN, 320, 20);
    Post(LBUTTONUP, 320, 20);
    EXPECT_FALSE(MouseManager::Instance().HasMouseGUIItemData());
    EXPECT_THAT(heard, IsEmpty());
    bag->CloseM();
    Frame();
    Post(LBUTTONDOWN, 320, 20);
    Post(LBUTTONUP, 320, 20);
    EXPECT_THAT(heard, ElementsAre(mouse_lbUp));
}

TEST_F(WndBaseTest, WindowsMoveUnderThePointerWhenScriptsLetThem)
{
    RDWndBase* window = Add("Window", desktop, 100, 100, 100, 100);
    Listen(*Add("Inside", window, 0, 0, 10, 10), {wnd_move});
    window->SetMoveWithLBM();
    Frame();
    for (const bool isAllowed : {false, true}) {
        GuiTuning::SupportWindowMove = isAllowed;
        Post(LBUTTONDOWN, 150, 150);
        Post(MOUSEMOVE, 170, 155);
        Post(LBUTTONUP, 170, 155);
        EXPECT_EQ(window->GetPosM(), (isAllowed ? RDPoint{120, 105} : RDPoint{100, 100}));
    }
    GuiTuning::SupportWindowMove = false;
    EXPECT_THAT(heard, ElementsAre(wnd_move));
}

// ---- Order

TEST_F(WndBaseTest, LocalOrderWinsOverWhoJoinedLater)
{
    const auto drawn = [](const RDWndBase& window) {
        std::vector<std::string> names;
        for (const engine::ui::Box* box : window.ChildTransform->Children())
            names.push_back(box->Owner().Name());
        return names;
    };
    RDWndBase* parent = Add("Parent", desktop, 0, 0, 100, 100);
    RDWndBase *a = Add("A", parent, 0, 0, 9, 9), *b = Add("B", parent, 0, 0, 9, 9), *c = Add("C", parent, 0, 0, 9, 9);
    parent->SetLocalZOrder(*a, 1); // before it joins
    Frame(3);
    EXPECT_THAT(drawn(*parent), ElementsAre("B", "C", "A"));
    parent->SetLocalZOrder(*c, -1);
    Frame();
    EXPECT_THAT(drawn(*parent), ElementsAre("C", "B", "A"));
    EXPECT_EQ(parent->GetLocalZOrder(*c), -1);

    parent->BringChildTop("B");
    parent->BringChildTop("C");
    Frame();
    EXPECT_EQ(parent->GetLocalZOrder(*b), 2);
    EXPECT_EQ(parent->GetLocalZOrder(*c), 3);
    EXPECT_EQ(parent->GetChildM(0), c);
    Frame();
    EXPECT_THAT(drawn(*parent), ElementsAre("A", "B", "C"));

    b->BringBottomM(); // who is asked first, not who is drawn above
    EXPECT_THAT(parent->GetChildLstM(), ElementsAre(b, a, c));
    EXPECT_TRUE(parent->ChangeChildWnd(*b, *c));
    Frame();
    EXPECT_THAT(drawn(*parent), ElementsAre("A", "C", "B"));

    // Drawn in another window, which then goes.
    RDWndBase* stage = Add("Stage", desktop, 0, 0, 100, 100);
    Frame();
    a->SetViewParent(stage, 5);
    Frame();
    EXPECT_THAT(drawn(*stage), ElementsAre("A"));
    a->SetViewParent(nullptr, 0); // stays there, without an order of its own
    EXPECT_EQ(a->GetParentM(), parent);
    stage->CloseM();
    Frame(2);
    EXPECT_THAT(drawn(*parent), ElementsAre("A", "C", "B"));

    EXPECT_EQ(RDWndBase::GetLocalZOrderByZOrder(-9995), -1);
    EXPECT_EQ(RDWndBase::GetLittleOrderByZOrder(-9995), 5);
    parent->SetLocalZOrder(*a, 2000000000); // any number of a script
    EXPECT_EQ(parent->GetLocalZOrder(*a), 2000000000);
}

TEST_F(WndBaseTest, OrdersAreCountedAnewAfterTenThousand)
{
    RDWndBase* parent = Add("Parent", desktop, 0, 0, 100, 100);
    RDWndBase* first = Add("First", parent, 0, 0, 9, 9);
    for (int i = 0; i < 10001; ++i) {
        RDWndBase* window = Add("Passing", parent, 0, 0, 9, 9);
        parent->MoveTempChildLstToChildLst();
        window->SafeDelete();
    }
    RDWndBase* last = Add("Last", parent, 0, 0, 9, 9);
    Frame(3);
    EXPECT_EQ(parent->ChildTransform->Children().front(), first->transform);
    EXPECT_EQ(parent->ChildTransform->Children().back(), last->transform);
}

TEST_F(WndBaseTest, LayersOfTheSceneLieInTheirOrderBelowItsWindows)
{
    struct Layer : CanvasLayer {
        explicit Layer(std::vector<int>& heard, int kind) : heard(heard), kind(kind) {}
        void Render() override { heard.push_back(kind); }
        std::vector<int>& heard;
        int kind;
    };
    RDCanvas::MakeSceneLayer = [this](RDCanvas::Layer kind, engine::ui::Box&) {
        return std::make_unique<Layer>(heard, kind);
    };
    RDCanvas& scene = *manager->GetSceneM();
    for (const auto kind : {RDCanvas::Hurt, RDCanvas::Mark, RDCanvas::Name})
        EXPECT_NE(scene.GetLayer(kind), nullptr);
    EXPECT_EQ(scene.GetLayer(RDCanvas::PickupAnimation), nullptr);
    EXPECT_EQ(manager->GetDeskTopM()->GetLayer(RDCanvas::Name), nullptr);
    scene.CanvasRenderM();
    EXPECT_THAT(heard, ElementsAre(RDCanvas::Name, RDCanvas::Hurt, RDCanvas::Mark));
    std::vector<std::string> names;
    for (const engine::ui::Box* box : scene.transform->Children())
        names.push_back(box->Owner().Name());
    EXPECT_THAT(names, ElementsAre("Mark", "Name", "Hurt", "Child"));
    RDCanvas::MakeSceneLayer = nullptr;

    EXPECT_EQ(&scene.ReleaseTransform(), &manager->GetDeskTopM()->ReleaseTransform());
    EXPECT_FALSE(scene.ReleaseTransform().Owner().IsActive());

    RDWndBase* floating = Add("Floating", desktop, 0, 0, 10, 10);
    manager->m_FloatingWnd = floating;
    Frame();
    Add("Later", desktop, 0, 0, 10, 10);
    Frame(2);
    EXPECT_EQ(desktop->ChildTransform->Children().back(), floating->transform);
}

// ---- Time

TEST_F(WndBaseTest, TimersFireUntilTheyAreDeleted)
{
    int fired = 0;
    RDWndBase* window = Add("Window", desktop, 0, 0, 10, 10);
    EXPECT_EQ(window->GetAvailableTimerID(), 1);
    EXPECT_TRUE(window->AddTimer(1, 100, [&](int id) { fired += id; }));
    EXPECT_FALSE(window->AddTimer(1, 5, "Script"));
    EXPECT_TRUE(window->AddTimer(2, 0, [&](int) { window->DelTimer(1); }));
    EXPECT_EQ(window->GetAvailableTimerID(), 3);
    EXPECT_TRUE(window->DelTimer(2));
    Frame(5); // 340 ms: at 102, 204, 306 and so on
    EXPECT_EQ(fired, 3);
    EXPECT_TRUE(window->DelTimer(1));
    EXPECT_FALSE(window->DelTimer(1));
    Frame(5);
    EXPECT_EQ(fired, 3);
}

TEST_F(WndBaseTest, WindowsGrowWhenTheyOpenAndShrinkWhenTheyClose)
{
    RDWndBase* window = Add("Window", desktop, 100, 100, 50, 30);
    window->SetMagicUI(1);
    window->SetMagicUIWithParam(1000, 10000, 170, 1000, 10000, 170);
    Frame();
    const engine::ui::Box& box = *window->transform;
    EXPECT_EQ(box.Pivot(), glm::vec2(0.5f));
    EXPECT_EQ(box.Position(), glm::vec2(125, -115));
    EXPECT_NEAR(box.Scale().x, 0.19f, 0.01f);
    EXPECT_NEAR(box.Alpha(), 0.19f, 0.01f);
    window->SetMagicUI(0); // in the middle of it
    Frame();
    EXPECT_EQ(box.Position(), glm::vec2(100, -100));
    EXPECT_EQ(box.Pivot(), glm::vec2(0, 1));
    window->SetMagicUI(1);
    Frame(11);
    EXPECT_TRUE(window->IsMagicEnd());
    EXPECT_EQ(box.Scale(), glm::vec2(1));
    EXPECT_EQ(box.Pivot(), glm::vec2(0, 1));
    EXPECT_EQ(box.Position(), glm::vec2(100, -100));

    const WndRef ref = window;
    window->CloseM();
    Frame(3);
    EXPECT_TRUE(window->IsLiveM());
    EXPECT_LT(box.Scale().x, 1);
    window->Relive();
    Frame(12);
    EXPECT_TRUE(window->IsLiveM());
    EXPECT_EQ(box.Scale(), glm::vec2(1));
    window->CloseM();
    Frame(14);
    EXPECT_FALSE(ref);

    // A hidden one doesn't play; a duration of 0 jumps to the end.
    RDWndBase* hidden = Add("Hidden", desktop, 0, 0, 50, 30);
    hidden->SetMagicUI(1);
    hidden->SetVisibleM(false);
    hidden->CloseM();
    Frame(44); // 2992 ms
    EXPECT_TRUE(hidden->IsLiveM());
    RDWndBase* sudden = Add("Sudden", desktop, 0, 0, 50, 30);
    sudden->SetMagicUI(1);
    sudden->SetMagicUIWithParam(0, 10000, 0, 0, 10000, 0);
    Frame(2);
    EXPECT_EQ(desktop->FindChildM("Hidden"), nullptr);
    EXPECT_EQ(sudden->transform->Scale(), glm::vec2(1));
}

TEST_F(WndBaseTest, OnlyWhatIsSeenIsDrawn)
{
    RDWndBase* scroller = Add("Scroller", desktop, 100, 100, 300, 100, flg_wndBase_useBkBuffer);
    RDWndBase* inside = Add("Inside", scroller, 280, 0, 50, 50);
    RDWndBase* outside = Add("Outside", scroller, 500, 0, 50, 50);
    Frame(2);
    EXPECT_TRUE(inside->transform->Owner().IsActive());
    EXPECT_FALSE(outside->transform->Owner().IsActive()); // it was made before the mask was
    scroller->SetWndOffset(-250, 0);
    Frame();
    EXPECT_TRUE(outside->transform->Owner().IsActive());
    EXPECT_EQ(scroller->ChildTransform->Position(), glm::vec2(-250, 0));
    EXPECT_TRUE(scroller->RectMaskComponent->IsEnabled());
    scroller->SetSizeM(0, 40);
    Frame();
    EXPECT_FALSE(scroller->RectMaskComponent->IsEnabled());
}

// ---- Layouts

TEST_F(WndBaseTest, LayoutsPlaceTheWindowAndMakeItsControls)
{
    struct Case {
        const char* name;
        const char* text;
        bool isGood;
        std::vector<std::string> children;
    };
    const Case cases[] = {
        {"empty", "", false, {}},
        {"no layout at all", "once upon a time", false, {}},
        {"without the window", "<Root/>", true, {}},
        {"a class",
         R"(<Root><ClassProperty UIType="-1"><Property UIType="14" UIID="A"/></ClassProperty></Root>)",
         false,
         {}},
        {"unknown kinds are left out",
         R"(<Root><ClassProperty UIType="14"><Property UIType="0" UIID="A"/><Property UIType="15" UIID="B"/>)"
         R"(<Property UIID="C"/><Property UIType="14" UIID="D"><Property UIType="14" UIID="E"/></Property></ClassProperty></Root>)",
         true,
         {"D"}},
        {"ends at the first bad one",
         R"(<Root><ClassProperty><Property UIType="14" UIID="A"/><Property UIType="-1"/><Property UIType="14" UIID="B"/></ClassProperty></Root>)",
         false,
         {"A"}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        RDWndBase* window = Add("Window", desktop, 40, 40, 300, 300);
        EXPECT_EQ(window->LoadLayOutString(one.text), one.isGood);
        std::vector<std::string> children;
        window->ForEachChild([&](RDWndBase& child) { children.push_back(child.GetIDM()); });
        EXPECT_EQ(children, one.children);
    }
    RDWndBase* window = Add("Window", desktop, 40, 40, 300, 300);
    window->SetImageID(5);
    EXPECT_TRUE(window->LoadLayOutString(R"(<Root><ClassProperty UIType="14" PosX=" 12px" PosY="x"/></Root>)"));
    EXPECT_EQ(window->GetImageID(), 0);
    EXPECT_EQ(window->GetPosM(), (RDPoint{12, 0}));
    EXPECT_FALSE(window->LoadLayOut("NoSuchLayout"));
}

// ---- Small things

TEST_F(WndBaseTest, KeepsWhatItsOwnerGivesIt)
{
    RDWndBase* window = Add("Window", desktop, 0, 0, 0, 30);
    window->SetUserData(5, 10);
    window->SetUserData(7, 9);
    EXPECT_EQ(window->GetUserData(10), 0);
    EXPECT_EQ(window->GetUserData(9), 7);
    EXPECT_EQ(window->GetUserData(-1), 0);
    window->AddWndProperty("kind", "bag");
    EXPECT_EQ(window->GetWndProperty("kind"), "bag");
    window->DelWndProperty("kind");
    EXPECT_EQ(window->GetWndProperty("kind"), "");
    EXPECT_EQ(window->GetUIWndProperty().SizeX, 100);
    EXPECT_EQ(window->GetUIWndProperty().SizeY, 30);

    window->SetTipInfo("about it");
    window->CreateTips();
    const WndRef tip = desktop->FindChildM("GUITipBase0");
    ASSERT_TRUE(tip);
    window->SetTipAutoRemove(false);
    window->ClearTips();
    EXPECT_TRUE(tip.Get()->IsLiveM());
    window->SafeDelete(); // takes it along in any case
    Frame();
    EXPECT_FALSE(tip);
}

TEST_F(WndBaseTest, ShowsItsTipUntilAnotherPlaceIsPressed)
{
    const auto tip = [&] { return desktop->FindChildM("GUITipBase0"); };
    RDWndBase* window = Add("Window", desktop, 900, 300, 50, 30);
    RDWndBase* other = Add("Other", desktop, 0, 0, 50, 30);
    std::vector<int> tips;
    window->SetTipInfo(R"([{"type": "text", "info": "about it"}])");
    window->SetOnInitTip([&](EventDataD& data) { tips.push_back(int(data.lParam)); });
    Frame();
    Post(LBUTTONDOWN, 910, 310);
    Post(LBUTTONUP, 910, 310);
    Frame();
    ASSERT_TRUE(tip());
    EXPECT_THAT(tips, ElementsAre(tip()->GetGUIID()));
    EXPECT_LE(tip()->GetPosM().x, 900); // there is more room on its left
    EXPECT_EQ(tip()->GetPosM().y, 300);
    Post(LBUTTONDOWN, 10, 10);
    Post(LBUTTONUP, 10, 10);
    Frame();
    EXPECT_FALSE(tip());

    // One that a control opened for itself is left to the control.
    other->SetTipInfo({});
    other->AddTips(*Add("OwnTip", desktop, 500, 500, 10, 10));
    Post(LBUTTONDOWN, 910, 310);
    Post(LBUTTONUP, 910, 310);
    EXPECT_TRUE(other->HasTips());
}

TEST(GuiTypes, CountAsScriptsExpect)
{
    EXPECT_NEAR((RDPoint{1, -1}).RadPOX(), 5.497787f, 1e-5f);
    EXPECT_NEAR((RDPoint{-1, 1}).RadPOX(), 3.1415927f - std::atan(1.f), 1e-5f);
    EXPECT_EQ((RDPoint{0, 0}).RadPOX(), 0);
    EXPECT_EQ(RDRect(-3, 0, 0, 0).GetCenter().x, -1);
    EXPECT_TRUE(RDRect(0, 0, 10, 10).PtInRect(10, 10));
    EXPECT_FALSE(RDRect(0, 0, 10, 10).PtInRectMin(0, 5));
    EXPECT_EQ(RDColor(255, 0, 0, 255).Color(), 0xffff0000);
    EXPECT_EQ(RDColor(0x80ff8000).GetColor(), glm::vec4(1, 128 / 255.f, 0, 128 / 255.f));
    RDColor colour(0);
    colour.SetColor(0.5f, 0, 0, 1);
    EXPECT_EQ(colour.Color(), 0xff7f0000);
    colour.SetColor(0.500001f, 0, 0, 1);
    EXPECT_EQ(colour.GetColor().r, 0.5f);
}

TEST(MouseStatus, GoesByPairs)
{
    using Define = MouseStatusDefine;
    EXPECT_EQ(Define::GetMouseDownStatusTypeFromAnyType(MOUSESTATUS_NORMAL), MOUSESTATUS_NORMAL_DOWN);
    EXPECT_EQ(Define::GetMouseDownStatusTypeFromAnyType(MOUSESTATUS_ATTACK), MOUSESTATUS_ATTACK_DOWN);
    EXPECT_EQ(Define::GetMouseUpStatusTypeFromAnyType(MOUSESTATUS_DROPGOLD_DOWN), MOUSESTATUS_DROPGOLD);
    EXPECT_EQ(Define::GetMouseUpStatusTypeFromAnyType(MOUSESTATUS_INVALID), MOUSESTATUS_INVALID);
    MouseManager& mouse = MouseManager::Instance();
    EXPECT_TRUE(mouse.SetMouseStatus(MOUSESTATUS_NORMAL_RANDOM));
    EXPECT_FALSE(mouse.SetMouseStatus(MOUSESTATUS_MAX));
    EXPECT_FALSE(mouse.SetMouseStatus(MOUSESTATUS_INVALID));
    EXPECT_EQ(mouse.GetMouseStatus(), MOUSESTATUS_NORMAL);
}
