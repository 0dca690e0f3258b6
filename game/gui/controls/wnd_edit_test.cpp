// Text boxes: what they accept, and how typing finds them.
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/testing/window_test.h"

#include <fmt/format.h>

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
    edit.SetIsPassWord(true);
    Pass(), Pass(), Pass();
    PressKey('a', kControl);
    PressKey('c', kControl);
    EXPECT_EQ(clipboard, "1a2"); // a password stays where it is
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
}

} // namespace
