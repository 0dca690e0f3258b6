// Text boxes: what they accept, and how typing finds them.
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_calls.h"
#include "game/gui/testing/chaos.h"
#include "game/gui/testing/window_test.h"

#include "engine/core/clock.h"

#include <fmt/format.h>

#include <functional>

namespace {

namespace Key = engine::Key;

struct Edits : WindowTest {
    Edits() : edit(*new RDWndEdit("Edit", Desktop(), 100, 100, 200, 30))
    {
        edit.SetOnStrChange([this](EventDataD&) { ++changes; });
        Pass();
    }
    void Open() { Press(110, 115); }

    RDWndEdit& edit;
    int changes = 0;
};

TEST_F(Edits, AcceptWhatTheyAreFor)
{
    const struct {
        const char* name;
        void (*prepare)(RDWndEdit& edit);
        std::string text, accepted;
    } cases[] = {
        {"digits", [](RDWndEdit& e) { e.SetBNumber(true); }, "a1b2", "12"},
        {"letters", [](RDWndEdit& e) { e.SetBNumberOrAlphabet(true); }, "a1-é灯B", "a1B"},
        {"no emoji", [](RDWndEdit&) {}, "灯😀a~", "灯a~"},
        {"width 5", [](RDWndEdit& e) { e.SetMaxCharNum(5); }, "ab灯c", "ab灯c"},
        {"width 5, cut", [](RDWndEdit& e) { e.SetMaxCharNum(5); }, "ab灯河", "ab灯"},
        {"maximum", [](RDWndEdit& e) { e.SetMaxNumber(-1, "500"); }, "600", "500"},
        {"below it", [](RDWndEdit& e) { e.SetMaxNumber(-1, "500"); }, "60", "60"},
        {"longer than it", [](RDWndEdit& e) { e.SetMaxNumber(-1, "500"); }, "5000", "500"},
        {"leading zeros", [](RDWndEdit& e) { e.SetMaxNumber(1, "0500"); }, "099", "099"},
        {"money", [](RDWndEdit& e) { e.SetMaxNumber(2, "1000000"); }, "123456", "123,456"},
        {"too much money", [](RDWndEdit& e) { e.SetMaxNumber(2, "1000000"); }, "98,765,4321", "1,000,000"},
        {"two lines",
         [](RDWndEdit& e) {
             e.SetIsMultipleLine(true);
             e.SetInputTotalLine(2);
         },
         "a\nb\nc", "a\nb"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        RDWndEdit& box = *new RDWndEdit(fmt::format("Edit {}", one.name), Desktop(), 0, 0, 200, 30);
        one.prepare(box);
        box.SetTextM(one.text);
        EXPECT_EQ(box.GetTextM(), one.accepted);
    }
}

TEST_F(Edits, WholeTextsCount128ChineseCharacters)
{
    std::string text;
    for (int i = 0; i < 200; ++i)
        text += "灯";
    edit.SetTextM(text);
    EXPECT_EQ(edit.GetTextM().size(), 128 * 3u);
    edit.SetTextM(std::string(300, 'a'));
    EXPECT_EQ(edit.GetTextM().size(), 256u);
}

TEST_F(Edits, TypingGoesThroughTheFilterAndKeepsTheCaret)
{
    edit.SetMaxNumber(2, "1000000");
    Open();
    for (const char* key : {"1", "2", "x", "3", "4", "5"})
        Type(key);
    EXPECT_EQ(edit.GetTextM(), "12,345");
    EXPECT_EQ(edit.GetCurSorPos(), 6);
    PressKey(Key::Left);
    PressKey(Key::Left);
    Type("9");
    EXPECT_EQ(edit.GetTextM(), "123,945");
    EXPECT_EQ(edit.GetCurSorPos(), 5);
    PressKey(Key::Backspace);
    EXPECT_EQ(edit.GetTextM(), "12,345");
    EXPECT_EQ(changes, 7);
}

TEST_F(Edits, ChineseComesThroughAnInputMethod)
{
    Open();
    engine::Input::Send({.kind = engine::KeyEvent::Composition, .text = "deng", .caret = 4});
    Frame();
    EXPECT_EQ(edit.GetTextM(), "");
    engine::Input::Send({.kind = engine::KeyEvent::Composition});
    Type("灯河");
    EXPECT_EQ(edit.GetTextM(), "灯河");
    EXPECT_EQ(changes, 1);
}

TEST_F(Edits, CopyAndPasteGoThroughTheFilter)
{
    constexpr bool kControl = true;
    std::string clipboard;
    engine::Device::readClipboard = [&] { return clipboard; };
    engine::Device::writeClipboard = [&](const std::string& text) { clipboard = text; };
    edit.SetMaxCharNum(8);
    edit.SetTextM("灯河");
    Open();
    PressKey('a', kControl);
    PressKey('c', kControl);
    EXPECT_EQ(clipboard, "灯河");
    PressKey(Key::End);
    PressKey('v', kControl);
    EXPECT_EQ(edit.GetTextM(), "灯河灯河");
    PressKey('v', kControl); // it is full
    EXPECT_EQ(edit.GetTextM(), "灯河灯河");
    PressKey('a', kControl);
    PressKey('x', kControl);
    EXPECT_EQ(edit.GetTextM(), "");
    EXPECT_EQ(clipboard, "灯河灯河");

    clipboard = "1a2";
    edit.SetBNumber(true);
    PressKey('v', kControl);
    EXPECT_EQ(edit.GetTextM(), "12");
    clipboard = "21,000,000元\n";
    PressKey('a', kControl);
    PressKey('v', kControl);
    EXPECT_EQ(edit.GetTextM(), "21000000") << "only its digits count for the limit";
    edit.SetIsPassWord(true);
    Pass(), Pass(), Pass();
    PressKey('a', kControl);
    PressKey('c', kControl);
    EXPECT_EQ(clipboard, "21,000,000元\n"); // a password stays where it is
    engine::Device::readClipboard = nullptr;
    engine::Device::writeClipboard = nullptr;
}

TEST_F(Edits, WhatLiesAboveTakesThePress)
{
    auto& cover = *new RDWndBase("Cover", Desktop());
    cover.SetPosM(100, 100);
    cover.SetSizeM(50, 30);
    Pass();
    Open();
    Type("a");
    EXPECT_EQ(edit.GetTextM(), "");
    Press(180, 115);
    Type("a");
    EXPECT_EQ(edit.GetTextM(), "a");
    edit.SetEnableM(false);
    Pass(), Pass(), Pass();
    Type("b");
    EXPECT_EQ(edit.GetTextM(), "a");
}

TEST_F(Edits, ReadOnlyOnesOpenWhenTheirHandlerSaysSo)
{
    edit.SetCanEdit(false);
    Pass(), Pass(), Pass();
    int presses = 0;
    edit.SetOnEditLBtn([&](EventDataD&) { edit.SetCanEdit(++presses > 1); });
    Open();
    Type("a");
    EXPECT_EQ(edit.GetTextM(), "");
    Open();
    Type("a");
    EXPECT_EQ(edit.GetTextM(), "a");
    EXPECT_EQ(presses, 2);
}

TEST_F(Edits, EarlierTextsComeBack)
{
    edit.SetRememberStrNum(2);
    int entered = 0;
    edit.SetOnEnter([&](EventDataD&) {
        ++entered;
        edit.SetTextM("");
    });
    Open();
    for (const char* text : {"one", "two", "three"}) {
        Type(text);
        PressKey(Key::Return);
    }
    EXPECT_EQ(entered, 3);
    std::string shown;
    for (const int key : {Key::Up, Key::Up, Key::Up, Key::Down, Key::Down}) {
        PressKey(key);
        shown += edit.GetTextM() + " ";
    }
    EXPECT_EQ(shown, "three two two three three ");
}

TEST_F(Edits, AHeldLetterIsNoHotKeyOnceTheTypingEnds)
{
    Open();
    std::string heard;
    const auto hear = [&](int msg, uint32_t key, float, float, int) { heard.append(msg == KEYDOWN, char(key)); };
    const DoorFilled<void(int, uint32_t, float, float, int)> all(GuiCalls::WndProc, hear);
    engine::Input::Send({.kind = engine::KeyEvent::Down, .key = 'b'});
    Frame();
    Pass(600);
    Frame();
    EXPECT_EQ(heard, "bb");
    edit.SetActiveM(false);
    Frame();
    EXPECT_EQ(heard, "bb");
}

TEST_F(Edits, KeyBoxesOnlyTellTheirKeys)
{
    std::vector<int64_t> keys;
    edit.SetUseOnCharM(true);
    edit.SetTextM("F1");
    edit.SetOnKeyDown([&](EventDataD& data) { keys.push_back(data.lParam); });
    Open();
    Type("q");
    PressKey('q');
    PressKey(Key::Return);
    EXPECT_EQ(edit.GetTextM(), "F1");
    EXPECT_EQ(keys, (std::vector<int64_t>{'q', Key::Return}));
}

TEST_F(Edits, TheScreensKeyboardTypesSeveralKeysInOneFrame)
{
    edit.SetTextM("ad");
    Pass(), Pass(), Pass();
    edit.SetCurSorPos(1);
    Pass(), Pass(), Pass();
    edit.Append('b');
    edit.Append('c');
    Frame();
    EXPECT_EQ(edit.GetTextM(), "abcd");
}

TEST_F(Edits, PasswordsAreNeverShown)
{
    edit.SetIsPassWord(true);
    edit.SetTextM("灯lantern1");
    const auto shown = [&] {
        Pass(), Pass(), Pass();
        return edit.ComponentTransform->Owner().Find("Text")->Get<engine::ui::Text>()->String();
    };
    EXPECT_EQ(shown(), "*********");
    edit.SetEnableM(false);
    EXPECT_EQ(shown(), "*********");
    edit.SetShowPassWord(true);
    EXPECT_EQ(shown(), "灯lantern1");
}

TEST_F(Edits, LongTextsShowTheirEndOrMovePast)
{
    edit.SetCanEdit(false);
    edit.SetTextM("一二三四五六七八九十一二三");
    Pass(), Pass(), Pass();
    const engine::ui::Text& text = *edit.ComponentTransform->Owner().Find("Text")->Get<engine::ui::Text>();
    EXPECT_EQ(text.String(), "四五六七八九十一二三");
    edit.SetScrollText(20);
    Pass(), Pass(), Pass();
    EXPECT_EQ(text.String(), edit.GetTextM());
    const float start = text.Box().Position().x;
    Pass(400);
    EXPECT_EQ(text.Box().Position().x, start - 20);
    edit.SetScrollText(0);
    TimerManager::Instance().m_FrameCount = 1; // a pass that only moves what moves
    Pass();
}

// ---- Who is typed into

struct Typing : WindowTest {
    Typing()
    {
        form.SetPosM(100, 100);
        form.SetSizeM(400, 300);
        other.SetPosM(600, 100);
        other.SetSizeM(100, 50);
        for (RDWndEdit* const edit : {&first, &second})
            edit->SetOnStrChange([this](EventDataD& data) { typed = data.sender->GetIDM(); });
        Pass(), Pass(), Pass();
    }
    // Everything that knows it says the same: the letters, the hot keys, the phone's keyboard, the windows.
    std::string Whom()
    {
        typed.clear();
        Type("a");
        const RDWndBase* const one = m_windows->GetActiveEditWnd();
        EXPECT_EQ(one ? one->GetIDM() : "", typed);
        EXPECT_EQ(engine::Input::IsTextInputOn(), one != nullptr);
        const bool areHotKeys = m_windows->PostMessageM(KEYDOWN, 'b', 0, 0, 0);
        EXPECT_EQ(areHotKeys, !one && !m_windows->GetHoldingDialog());
        return typed;
    }

    RDWndBase& form = *new RDWndBase("Form", Desktop());
    RDWndBase& other = *new RDWndBase("Other", Desktop());
    RDWndEdit& first = *new RDWndEdit("first", &form, 10, 10, 200, 30);
    RDWndEdit& second = *new RDWndEdit("second", &form, 10, 50, 200, 30);
    std::string typed;
};

TEST_F(Typing, HasOneOwnerWhateverHappensToIt)
{
    const struct {
        const char* name;
        std::function<void()> deed;
        std::string whom;
        std::function<void()> undo;
        std::string after;
    } cases[] = {
        {"a press beside all windows", [&] { Press(1000, 600); }, "", [&] { Press(120, 120); }, "first"},
        {"a press on another window", [&] { Press(620, 120); }, "", [&] { first.SetActiveM(true); }, "first"},
        {"a press on the form", [&] { Press(450, 350); }, "", [&] { Press(120, 160); }, "second"},
        {"a second press", [&] { Press(200, 120); }, "first", [&] { Press(120, 160); }, "second"},
        {"the Tab key", [&] { PressKey(Key::Tab); }, "second", [&] { PressKey(Key::Tab); }, "first"},
        {"code that goes on to another", [&] { second.SetActiveM(true); }, "second", [&] { first.SetActiveM(true); },
         "first"},
        {"code that ends it", [&] { first.SetActiveM(false); }, "", [&] { first.SetActiveM(true); }, "first"},
        {"the phone's keyboard is closed", [] { engine::Input::StopTextInput(); }, "", [&] { Press(120, 120); },
         "first"},
        {"hidden", [&] { first.SetVisibleM(false); }, "", [&] { first.SetVisibleM(true); }, "first"},
        {"its window hidden", [&] { form.SetVisibleM(false); }, "", [&] { form.SetVisibleM(true); }, "first"},
        {"disabled", [&] { first.SetEnableM(false); }, "", [&] { first.SetEnableM(true); }, "first"},
        {"read only", [&] { first.SetCanEdit(false); }, "", [&] { first.SetCanEdit(true); }, "first"},
        {"a dialog above it", [&] { m_windows->PushPopUpDialogM(other); }, "",
         [&] { m_windows->PopPopUpDialogM(other); }, "first"},
        {"a dialog that it is in", [&] { m_windows->PushPopUpDialogM(form); }, "first",
         [&] { m_windows->PopPopUpDialogM(form); }, "first"},
        {"deleted", [&] { first.SafeDelete(); }, "", [&] { Press(120, 160); }, "second"},
        {"its window closed", [&] { form.CloseM(); }, "",
         [&] { // nobody has seen this one yet
             auto* const fresh = new RDWndEdit("new", Desktop(), 0, 0, 200, 30);
             fresh->SetOnStrChange([this](EventDataD&) { typed = "new"; });
             fresh->SetActiveM(true);
         },
         "new"},
    };
    EXPECT_EQ(Whom(), "");
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        if (m_windows->GetWindow(nullptr, "Form,first"))
            first.SetActiveM(true);
        one.deed();
        Pass();
        EXPECT_EQ(Whom(), one.whom);
        one.undo();
        Pass();
        EXPECT_EQ(Whom(), one.after);
    }
}

// A proposed number gives way to the player's; his own is there to be mended.
TEST_F(Typing, NumbersThatCodeHasPutMakeRoom)
{
    first.SetBNumber(true);
    for (const bool byPress : {false, true}) {
        first.SetTextM("0");
        byPress ? Press(200, 120) : first.SetActiveM(true);
        Type("1");
        Type("2");
        EXPECT_EQ(first.GetTextM(), "12");
        Press(620, 120);
        Press(300, 120);
        Type("0");
        EXPECT_EQ(first.GetTextM(), "120");
        Press(620, 120);
    }
    first.SetOnStrChange([&](EventDataD&) { // a limit
        if (first.GetInt() > 99)
            first.SetTextM("99");
    });
    first.SetTextM("1");
    Press(200, 120);
    for (const char* const digit : {"5", "0", "0"})
        Type(digit);
    PressKey(Key::Backspace);
    EXPECT_EQ(first.GetTextM(), "9");
    first.SetOnStrChange([&](EventDataD&) { // never none
        if (first.GetInt() < 1)
            first.SetTextM("1");
    });
    PressKey(Key::Backspace);
    EXPECT_EQ(first.GetTextM(), "1");
    Type("5");
    EXPECT_EQ(first.GetTextM(), "5");
}

// Forms whose handlers do anything at any time.
class ChaoticForms : public Chaos {
public:
    using Chaos::Chaos;

private:
    RDWndBase* Make(std::string name, RDWndBase& parent, uint32_t flags) override
    {
        if (Number(3) == 0)
            return Chaos::Make(std::move(name), parent, flags);
        auto* const edit = new RDWndEdit(std::move(name), &parent, 0, 0, 0, 0, flags);
        edit->SetBNumber(Number(2) == 0);
        edit->SetIsMultipleLine(Number(4) == 0);
        edit->SetRememberStrNum(3);
        return edit;
    }
    void Do(RDWndBase& one, RDWndBase& other) override
    {
        auto* const edit = dynamic_cast<RDWndEdit*>(&one);
        switch (edit ? Number(12) : 0) {
        case 1:
        case 2:
            return edit->SetActiveM(true);
        case 3:
            return edit->SetActiveM(false);
        case 4:
            return edit->SetEnableM(Number(3) != 0);
        case 5:
            return edit->SetCanEdit(Number(3) != 0);
        case 6:
            return edit->SetTextM(std::to_string(Number(1000)));
        case 7:
            return edit->Append(char32_t('0' + Number(10)));
        case 8:
            return edit->SetScrollText(Number(2));
        default:
            return Chaos::Do(one, other);
        }
    }
};

TEST_F(Typing, StaysAgreedUponWhateverHandlersDo)
{
    constexpr int kEvents[] = {str_change, key_enter,   key_down,    key_upkey,    EDIT_LBTNDOWN, wnd_active,
                               wnd_close,  wnd_visible, wnd_destroy, mouse_lbDown, mouse_lbUp};
    constexpr int kKeys[] = {Key::Return, Key::Tab, Key::Home, Key::Up, Key::Down, Key::Backspace, 'a'};
    constexpr int kSeeds = 30, kFrames = 60;
    engine::Clock::SetStep(20);
    int times = 0;
    for (uint32_t seed = 1; seed <= kSeeds; ++seed) {
        ChaoticForms chaos(*Desktop(), kEvents, seed);
        for (int i = 0; i < kFrames; ++i) {
            SCOPED_TRACE(fmt::format("seed {}, frame {}", seed, i));
            chaos.Open();
            const int kind = chaos.Number(4);
            if (kind == 0)
                Press(float(chaos.Number(800)), float(chaos.Number(700)));
            else if (kind == 1)
                PressKey(kKeys[chaos.Number(std::size(kKeys))]);
            else
                Type(std::to_string(chaos.Number(1000)));
            chaos.Deed();
            m_windows->OnUpdate(); // as a frame ends
            RDWndBase* const typed = m_windows->GetActiveEditWnd();
            engine::ui::InputField* const field = typed ? typed->TextField() : nullptr;
            times += field != nullptr;
            ASSERT_EQ(engine::ui::InputModule::Current()->Selected(), field);
            ASSERT_EQ(engine::Input::IsTextInputOn(), field != nullptr);
        }
    }
    EXPECT_GT(times, kSeeds) << "somebody is typed into now and then";
}

} // namespace
