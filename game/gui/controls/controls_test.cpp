// The first controls under a desktop of their own, driven as fingers do it.
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_dialog.h"
#include "game/gui/controls/wnd_slider.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/leaves_by_key.h"
#include "game/gui/testing/window_test.h"
#include "game/lua/lua_event_define.h"
#include "game/script/testing/script_spy.h"

#include "engine/core/clock.h"
#include "engine/ui/pointer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

using Controls = WindowTest;

TEST_F(Controls, ButtonsFollowThePress)
{
    auto* button = new RDWndButton("B", Desktop(), 0, 100, 100, 80, 30);
    int clicks = 0;
    button->SetOnLButtonClick([&](EventDataD&) { ++clicks; });
    Pass();
    Down(110, 110);
    EXPECT_EQ(button->GetButtonStatus(), status_down);
    Move(300, 110);
    EXPECT_EQ(button->GetButtonStatus(), status_mouseOn);
    Move(110, 110);
    EXPECT_EQ(button->GetButtonStatus(), status_down);
    Up(110, 110);
    EXPECT_EQ(button->GetButtonStatus(), status_normal);
    EXPECT_EQ(clicks, 1);
    Down(110, 110);
    Up(300, 110); // outside
    EXPECT_EQ(clicks, 1);

    button->SetEnableM(false);
    Tap(110, 110);
    EXPECT_EQ(button->GetButtonStatus(), status_disable);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Controls, ScaledButtonsTakePressesWhereTheyAreSeen)
{
    KnowPicture(1900900000, 100, 100);
    RDWndButton& button = *new RDWndButton("B", Desktop(), 1900900000, 0, 0, 1, 1);
    EXPECT_EQ(button.GetSizeM(), (RDSize{100, 100}));
    button.ButtonSetScale(0.5f, 0.5f);
    EXPECT_FALSE(button.PtInWindowM(24, 24));
    EXPECT_TRUE(button.PtInWindowM(25, 25));
    EXPECT_TRUE(button.PtInWindowM(74, 74));
    EXPECT_FALSE(button.PtInWindowM(75, 75));
}

TEST_F(Controls, TwoFingersPressApart)
{
    auto* one = new RDWndButton("One", Desktop(), 0, 0, 0, 50, 50);
    auto* other = new RDWndButton("Other", Desktop(), 0, 100, 0, 50, 50);
    int ones = 0, others = 0;
    one->SetOnLButtonClick([&](EventDataD&) { ++ones; });
    other->SetOnLButtonClick([&](EventDataD&) { ++others; });
    Pass();
    Down(10, 10, 1);
    Down(110, 10, 2);
    Up(110, 10, 2);
    EXPECT_EQ(one->GetButtonStatus(), status_down);
    EXPECT_EQ(others, 1);
    Up(10, 10, 1);
    EXPECT_EQ(ones, 1);
}

TEST_F(Controls, AGroupHasOneTick)
{
    KnowPicture(1900900000, 24, 24);
    KnowPicture(1900900001, 24, 24);
    auto* group = new RDWndRadio("Group", Desktop(), 100, 100, 1900900000);
    int chosen = 0;
    group->SetEventM(select_change, [&](EventDataD& data) { chosen += data.sender->GetIDM() == "b"; });
    int x = 0;
    for (const char* name : {"a", "b", "c"})
        group->AddItem(name, std::exchange(x, x + 50), 0, "");
    group->SetSelect(0);
    Pass();
    Tap(160, 110);
    EXPECT_EQ(group->GetCurSelect(), 1);
    Tap(160, 110); // again: it stays
    EXPECT_EQ(group->GetCurSelect(), 1);
    EXPECT_EQ(chosen, 2);
    group->SetSelect(5);
    EXPECT_EQ(group->GetCurSelect(), -1);

    group->GetItem("a")->SetAutoChange(false);
    group->DeleteItem("b");
    EXPECT_EQ(group->GetItemNum(), 2);
    group->GetItem("a")->CloseM();
    Pass();
    EXPECT_EQ(group->GetItemNum(), 1); // closed from elsewhere
}

TEST_F(Controls, SlidersTakeTheirValueFromTheFinger)
{
    auto* slider = new RDWndSlider("S", Desktop(), 0, 0, 0, 100, 100, 200, 10);
    int events = 0;
    slider->SetOnSlideChange([&](EventDataD&) { ++events; });
    Pass();
    EXPECT_TRUE(Move(150, 105)); // not held
    Down(150, 105);
    EXPECT_EQ(slider->GetPercent(), 0); // a press alone changes nothing
    const struct {
        float x;
        bool isRelease;
        int percent;
    } steps[] = {{150, false, 25}, {299, false, 99}, {300, false, 100}, {250, false, 75}, {310, false, 75},
                 {310, true, 100}, {90, true, 0},    {150, true, 25},   {316, true, 25},  {84, true, 25}};
    for (const auto& step : steps) {
        if (step.isRelease) {
            Down(150, 105);
            Up(step.x, 105);
        } else {
            Move(step.x, 105);
        }
        EXPECT_EQ(slider->GetPercent(), step.percent) << step.x;
    }
    EXPECT_EQ(events, int(std::size(steps)));
}

// A frame 200 high at 100 whose content is 500 high.
class Scrolling : public Controls {
protected:
    Scrolling()
    {
        frame = new RDWndDialog("Frame", Desktop(), 0, 100, 100);
        frame->SetSizeM(200, 200);
        frame->AddFlagsM(flg_wndBase_useBkBuffer);
        for (int i = 0; i < 5; ++i)
            (new RDWndButton("Row" + std::to_string(i), frame, 0, 0, i * 100, 200, 100))
                ->SetOnLButtonClick([this](EventDataD&) { ++clicks; });
        for (int event = rdwnddlg_pos_change; event <= rdwnddlg_pos_right; ++event)
            frame->SetEventM(event, [this](EventDataD& data) { told = int(data.lParam); });
        Pass();
        Pass();
    }
    int Place() { return frame->GetPosM().y; }

    RDWndDialog* frame;
    int clicks = 0, told = 0;
};

TEST_F(Scrolling, DragsMoveTheContentBetweenItsEnds)
{
    Down(150, 250);
    Move(150, 230, 20);
    Move(150, 210, 20);
    Pass();
    EXPECT_EQ(told, rdwnddlg_pos_change);
    EXPECT_LT(Place(), 100);
    const int before = Place();
    Move(150, 100, 400); // would pass the lower end
    Pass();
    EXPECT_EQ(Place(), before);
    EXPECT_EQ(told, rdwnddlg_pos_bot);
    Up(150, 100);
    EXPECT_EQ(clicks, 0); // a scroll is no click
    Tap(150, 150);
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(Down(150, 320)); // a row below the frame's edge can't be pressed
}

TEST_F(Scrolling, AFlickGlidesAndStopsAtTheEnd)
{
    const auto flick = [&](int step, uint32_t pause) {
        float y = 290;
        Down(150, y);
        for (int i = 0; i < 4; ++i) {
            TimerManager::Instance().g_curTime += pause;
            y -= float(step);
            Move(150, y, step);
        }
        TimerManager::Instance().g_curTime += pause;
        Up(150, y);
    };
    flick(12, 20);
    Pass(16);
    const int dragged = Place();
    for (int i = 0; i < 10; ++i)
        Pass(16);
    EXPECT_LT(Place(), dragged); // on its own
    for (int i = 0; i < 3; ++i) {
        flick(40, 20);
        for (int j = 0; j < 300; ++j)
            Pass(16);
    }
    EXPECT_EQ(Place(), 100 + 200 - 500);
    EXPECT_EQ(told, rdwnddlg_pos_bot);

    frame->ScrollToTop();
    flick(12, 60); // too slow
    Pass(16);
    const int rests = Place();
    Pass(500);
    EXPECT_EQ(Place(), rests);
}

TEST_F(Scrolling, ScriptedScrollsEaseAndMayTakeNoTime)
{
    frame->StartAutoScroll(0, -100, 1, true);
    Pass(500);
    EXPECT_EQ(Place(), 3); // 100 - 100 * (1 - 0.5^5)
    frame->StartAutoScroll(0, -50, 0, true);
    Pass(10);
    EXPECT_EQ(Place(), 3 - 50);
    frame->Clear();
    EXPECT_EQ(Place(), 100);
    frame->StartAutoScroll(0, -50, 0, false); // what fits stays
    Pass(10);
    EXPECT_EQ(Place(), 100);
}

// Each finger's way is its own.
TEST_F(Scrolling, ASecondFingerDoesntThrowTheContent)
{
    Down(150, 250, 1);
    TimerManager::Instance().g_curTime += 100; // it goes slowly
    Move(150, 235, 15, 1);
    Down(120, 120, 2);
    for (int i = 0; i < 4; ++i) {
        TimerManager::Instance().g_curTime += 16;
        Move(150, 235 - float(i), 1, 1);
        Move(120, 121, 0, 2);
    }
    Up(120, 121, 2);
    Up(150, 232, 1);
    Pass(16);
    const int before = Place();
    for (int i = 0; i < 100; ++i)
        Pass(16);
    EXPECT_EQ(Place(), before);
    EXPECT_LT(Place(), 100);
}

TEST_F(Scrolling, TwoFillsInOneFrameLeaveTheSecond)
{
    for (int fill = 0; fill < 2; ++fill) {
        frame->Clear();
        for (int i = 0; i < 3; ++i)
            (new RDWndBase("Row" + std::to_string(i), frame))->SetSizeM(200, 50 + 50 * fill);
    }
    EXPECT_EQ(frame->CalculateUntrimmedSize(), (RDSize{200, 100}));
    Pass();
    EXPECT_EQ(frame->GetChildCount(), 3);
}

// Its picture goes with the content, also when it is drawn anew, and the frame stands where it stood after an effect.
TEST_F(Scrolling, RedrawsAndEffectsKeepThePlace)
{
    frame->StartAutoScroll(0, -50, 0, false);
    Pass();
    const glm::vec2 frameAt = frame->transform->Position();
    EXPECT_EQ(frame->ComponentTransform->Position(), glm::vec2(0, 50));
    frame->SetGrayImage(true);
    Pass();
    EXPECT_EQ(frame->ComponentTransform->Position(), glm::vec2(0, 50));
    frame->SetMagicUI(1);
    for (int i = 0; i < 12; ++i)
        Pass();
    EXPECT_EQ(frame->transform->Position(), frameAt);
    EXPECT_EQ(frame->ChildTransform->Position(), glm::vec2(0, 50));
}

TEST_F(Controls, SlowDragsAddUp)
{
    const auto camera = engine::GameObject::Create("Main");
    camera->tag = "MainCamera";
    camera->Add<engine::Camera>();
    int up = 0;
    auto* window = new RDWndBase("W", Desktop());
    window->SetSizeM(1280, 720);
    window->SetEventM(mouse_move, [&](EventDataD& data) { up += int32_t(uint32_t(data.lParam)); });
    Pass();
    engine::Input::Press(0, {600, 200});
    engine::World::The().Frame();
    for (int i = 1; i <= 100; ++i) {
        engine::Input::Move(0, {600, 200 + 0.6f * float(i)});
        engine::World::The().Frame();
    }
    engine::Input::Release(0, {600, 260});
    engine::World::The().Frame();
    EXPECT_NEAR(up, 60, 1 + engine::ui::PointerHandler::kDragThreshold);
}

TEST_F(Controls, SizesFollowTheContent)
{
    auto* parent = new RDWndImage("P", Desktop(), 0, 0, 0);
    new RDWndButton("Without", parent, 0, 10, 10, RDWndBase::RD_INT_INF, RDWndBase::RD_INT_INF);
    auto* inside = new RDWndBase("I", parent);
    inside->SetPosM(30, 20);
    inside->SetSizeM(100, 50);
    parent->SetAroundImage(1900900000);
    Pass();
    parent->CalSize();
    EXPECT_EQ(parent->GetSizeM(), (RDSize{130, 70}));
    Pass();
    EXPECT_EQ(parent->ComponentTransform->Size(), glm::vec2(130, 70));
}

TEST_F(Controls, AListOverADialogTakesItsTaps)
{
    int answers = 0, rows = 0;
    auto* dialog = new RDWndDialog("Ask", Desktop(), 0, 400, 300);
    dialog->SetSizeM(200, 200);
    (new RDWndButton("OK", dialog, 0, 0, 0, 200, 200))->SetOnLButtonClick([&](EventDataD&) { ++answers; });
    m_windows->PushPopUpDialogM(*dialog);
    auto* list = new RDWndButton("List", Desktop(), 0, 420, 320, 100, 100);
    list->SetOnLButtonClick([&](EventDataD&) { ++rows; });
    Pass();
    m_windows->SetDragDownBox(list, false);
    Tap(450, 350); // no move came before
    EXPECT_EQ(rows, 1);
    EXPECT_EQ(answers, 0);
}

TEST_F(Controls, BehindADialogNothingReacts)
{
    auto* button = new RDWndButton("B", Desktop(), 0, 0, 0, 50, 50);
    int clicks = 0;
    button->SetOnLButtonClick([&](EventDataD&) { ++clicks; });
    auto* dialog = new RDWndDialog("Ask", Desktop(), 0, 400, 300);
    dialog->SetSizeM(100, 100);
    m_windows->PushPopUpDialogM(*dialog);
    Pass();
    EXPECT_FALSE(Down(10, 10)); // nor does the scene get it
    Up(10, 10);
    EXPECT_EQ(clicks, 0);
    dialog->SetVisibleM(false);
    Tap(10, 10);
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(Down(700, 700)); // no window there
}

TEST_F(Controls, AFingerThatSlidOffPressesNothing)
{
    auto* const window = new RDWndBase("W", Desktop());
    auto* const button = new RDWndButton("Buy", window, 0, 100, 100, 80, 48);
    button->SetSizeM(80, 48);
    int presses = 0;
    window->OnChildUp("Buy", [&] { ++presses; });
    Pass();
    Down(120, 120);
    Move(120, 300);
    Up(120, 300);
    EXPECT_EQ(presses, 0);
    Tap(120, 120);
    button->RaiseEventM(mouse_lbUp); // as scripts press
    EXPECT_EQ(presses, 2);
}

TEST_F(Controls, EscClosesWhatItSaysItWould)
{
    auto* window = new RDWndBase("W", Desktop());
    auto* inner = new RDWndBase("I", window);
    auto* dialog = new RDWndBase("D", Desktop());
    for (RDWndBase* one : {window, inner, dialog})
        one->SetIsESCClose(true);
    m_windows->PushPopUpDialogM(*dialog);
    Pass();
    const auto esc = [&] {
        m_windows->PostMessageM(KEYUP, 27, 0, 0, 0);
        return std::array{dialog->IsLiveM(), inner->IsLiveM(), window->IsLiveM()};
    };
    EXPECT_EQ(esc(), (std::array{false, true, true}));
    EXPECT_EQ(esc(), (std::array{false, false, true}));
    window->SetVisibleM(false); // hidden ones don't count
    EXPECT_FALSE(m_windows->HasESCCloseWindow());
    EXPECT_EQ(esc(), (std::array{false, false, true}));
    window->SetVisibleM(true);
    EXPECT_TRUE(m_windows->HasESCCloseWindow());
    EXPECT_EQ(esc(), (std::array{false, false, false}));
    EXPECT_FALSE(m_windows->HasESCCloseWindow());
}

TEST_F(Controls, EscClosesWhatCameLast)
{
    auto* const main = new RDWndBase("Main", Desktop());
    auto* const chat = new RDWndBase("Chat", main);
    auto* const bag = new RDWndBase("Bag", Desktop());
    for (RDWndBase* const one : {chat, bag})
        one->SetIsESCClose(true);
    chat->SetVisibleM(false);
    Pass();
    chat->SetVisibleM(true);
    m_windows->PostMessageM(KEYUP, 27, 0, 0, 0);
    EXPECT_FALSE(chat->IsLiveM());
    EXPECT_TRUE(bag->IsLiveM());
    auto* const map = new RDWndBase("Map", Desktop());
    map->SetIsESCClose(true);
    Pass();
    bag->SetVisibleM(false);
    bag->SetVisibleM(true); // where it was, below the map
    m_windows->PostMessageM(KEYUP, 27, 0, 0, 0);
    EXPECT_FALSE(map->IsLiveM());
    EXPECT_TRUE(bag->IsLiveM());
}

TEST_F(Controls, EscLeavesSomeWindowsByTheirOwnWay)
{
    struct Form : RDWndBase, LeavesByKey {
        using RDWndBase::RDWndBase;
        void LeaveByKey() override { hasLeft = true; }
        bool hasLeft = false;
    };
    auto* const form = new Form("F", Desktop());
    form->SetIsESCClose(true);
    Pass();
    m_windows->PostMessageM(KEYUP, 27, 0, 0, 0);
    EXPECT_TRUE(form->hasLeft);
    EXPECT_TRUE(form->IsLiveM());
}

TEST_F(Controls, TabPassesOverWhatTakesNoPresses)
{
    std::vector<RDWndBase*> controls;
    for (const char* const name : {"Field", "Label", "Hidden", "Off", "Second"})
        controls.push_back(new RDWndBase(name, Desktop()));
    controls[1]->SetCanRevMsg(false);
    controls[2]->SetVisibleM(false);
    controls[3]->SetEnableM(false);
    Pass();
    m_windows->SetActiveWndM(controls[0]);
    for (const char* const next : {"Second", "Field"}) {
        m_windows->PostMessageM(KEYUP, '\t', 0, 0, 0);
        EXPECT_EQ(m_windows->GetActiveWndIDM(), next);
    }
}

TEST_F(Controls, WindowsAreFoundByTheirPath)
{
    auto* a = new RDWndBase("a", Desktop());
    auto* b = new RDWndBase("b", Desktop());
    EXPECT_EQ(m_windows->GetWindow(nullptr, ""), Desktop());
    EXPECT_EQ(m_windows->GetWindow(nullptr, " a, parent ,b"), b);
    EXPECT_EQ(m_windows->GetWindow(a, "b"), nullptr);
    EXPECT_EQ(m_windows->GetWindow(nullptr, "a,parent,a,parent,a,parent,a,parent,a,parent,a"), nullptr);
}

TEST_F(Controls, FrameAnimationsEndAsTheyAreTold)
{
    for (int i = 0; i < 3; ++i)
        KnowPicture(1900900000 + i, 10, 10);
    auto* once = new RDWndImage("Once", Desktop(), 1900900000, 0, 0);
    auto* stays = new RDWndImage("Stays", Desktop(), 1900900000, 0, 0);
    once->SetAnimateEnable(true, 50, 2);
    stays->SetAnimateEnable(true, 50, 2, "0");
    const WndRef left(once);
    for (int i = 0; i < 2 * 3; ++i) {
        EXPECT_TRUE(once->IsLiveM()) << i;
        Pass(51);
    }
    Pass(51);
    Pass(51);
    EXPECT_FALSE(left);
    EXPECT_TRUE(stays->IsLiveM());
}

class MailListWnd : public RDWndBase {
public:
    explicit MailListWnd(std::string ID) : RDWndBase(std::move(ID), UIManager::The().GetDeskTopM()) {}
};

TEST_F(Controls, AClassOpensAgainAfterItClosedItself)
{
    int told = 0;
    const ScriptSpy spy("OnGameLuaEvent", [&](int event) { told += event == LUA_EVENT_OPENMAILGUI; });
    GUIFormManager& forms = GUIFormManager::Instance();
    forms.ShowClass<MailListWnd>();
    forms.ShowClass<MailListWnd>();
    MailListWnd* first = forms.GetClass<MailListWnd>();
    ASSERT_TRUE(first);
    EXPECT_EQ(first->GetIDM(), "MailListWnd");
    EXPECT_EQ(told, 1);
    first->CloseM();
    EXPECT_FALSE(forms.GetClass<MailListWnd>());
    forms.ShowClass<MailListWnd>();
    EXPECT_TRUE(forms.GetClass<MailListWnd>());
    EXPECT_EQ(told, 2);
    forms.GetClass<MailListWnd>()->SetMagicUI(1);
    forms.CloseClass<MailListWnd>();
    EXPECT_FALSE(forms.GetClass<MailListWnd>());
    forms.ShowClass<MailListWnd>(); // while it still shrinks
    for (int i = 0; i < 100; ++i)
        Pass();
    EXPECT_TRUE(forms.GetClass<MailListWnd>());
}

} // namespace

TEST_F(Controls, PicturesWithoutAnIdWidenTheirControl)
{
    auto* image = new RDWndImage("Image", Desktop(), 0, 0, 0);
    image->SetSizeM(50, 40);
    image->SetDrawData(engine::Picture({80, 20}).EncodePng());
    EXPECT_EQ(image->GetSizeM(), (RDSize{80, 40}));
    image->SetDrawData(engine::Picture({10, 60}).EncodePng());
    EXPECT_EQ(image->GetSizeM(), (RDSize{50, 60}));
    image->SetDrawData("no picture");
    EXPECT_TRUE(image->GenerateQrCode("text"));
    EXPECT_FALSE(image->GetFitSize()); // the next picture isn't stretched
    Pass();
}

// ---- Listeners that take away the control which told them, or what it lies in

namespace {

struct Deed {
    const char* name;
    void (*run)(RDWndBase& control);
};
const Deed kDeeds[] = {
    {"closes it", [](RDWndBase& control) { control.CloseM(); }},
    {"deletes it", [](RDWndBase& control) { control.SafeDelete(); }},
    {"closes what it lies in", [](RDWndBase& control) { control.GetParentM()->CloseM(); }},
    {"deletes what it lies in", [](RDWndBase& control) { control.GetParentM()->SafeDelete(); }},
    {"deletes everything",
     [](RDWndBase&) {
         while (RDWndBase* window = RDWndBase::RDGetWndDeskTop()->GetChildM(0))
             window->SafeDelete();
     }},
};

} // namespace

TEST_F(Controls, WhateverTheyTellTheyMayBeTakenAwayFor)
{
    engine::Clock::SetStep(34);
    KnowPicture(1900100100, 40, 40);
    const auto frames = [this](int count) {
        for (int i = 0; i < count; ++i) {
            engine::World::The().Frame();
            m_windows->OnUpdate();
        }
    };
    for (const char* teller : {"Box", "Group", "Slider", "Frame", "Film"})
        for (const Deed& deed : kDeeds) {
            SCOPED_TRACE(fmt::format("{}: its listener {}", teller, deed.name));
            auto* around = new RDWndBase("Around", Desktop());
            auto* frame = new RDWndDialog("Frame", around, 0, 0, 0);
            frame->SetSizeM(300, 300);
            frame->AddFlagsM(flg_wndBase_useBkBuffer);
            new RDWndCheck("Box", frame, 1900100100, "", 0, 0);
            auto* group = new RDWndRadio("Group", frame, 0, 50, 1900100100);
            group->AddItem("One", 0, 0, "");
            new RDWndSlider("Slider", frame, 0, 0, 0, 10, 110, 200, 20);
            auto* film = new RDWndImage("Film", frame, 1900100100, 100, 0);
            film->SetAnimateEnable(true, 1, 1, "over()");
            new RDWndButton("Rest", frame, 0, 0, 150, 300, 900);

            const WndRef control = teller == std::string_view("Frame") ? frame : frame->FindChildM(teller);
            int told = 0;
            const auto tell = [&] {
                if (RDWndBase* window = control.Get(); ++told == 1 && window)
                    deed.run(*window);
            };
            const ScriptSpy over("over", [&](int) {
                if (control == film)
                    tell();
            });
            for (const int event : {check_change, select_change, slid_on_percentage_changed, rdwnddlg_pos_change})
                control.Get()->SetEventM(event, [&](EventDataD&) { tell(); });

            frames(4);
            Tap(20, 20);
            Tap(20, 70);
            frames(1);
            Down(50, 120);
            Move(80, 122);
            frames(1);
            Up(90, 122);
            Down(150, 280);
            for (int y = 260; y > 200; y -= 20) {
                Move(150, float(y), 20);
                frames(1);
            }
            Up(150, 200);
            frames(8);
            EXPECT_GE(told, 1);
            Desktop()->CloseAllChildM();
            frames(4);
            EXPECT_EQ(Desktop()->GetChildCount(), 0);
        }
}
