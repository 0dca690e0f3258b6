// Texts and the fields they are typed into.
#include "engine/ui/input_field.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

#include <gtest/gtest.h>

#include <random>

using namespace engine;
using namespace engine::ui;

namespace {

struct FieldTest : testing::Test {
    FieldTest()
    {
        Input::Reset();
        Clock::SetStep(20);
        Screen::Report({400, 200}, {400, 200}, 96);
        root = &Create("canvas");
        canvas = root->Owner().Add<Canvas>();
        GameObject::Create("input")->Add<InputModule>();
        Box& box = Create("field", root);
        box.SetSize({300, 100});
        box.Owner().Add<Image>();
        field = box.Owner().Add<InputField>();
        field->onChange = [this](const std::string& text) { changes.push_back(text); };
        Box& inner = Create("Text", &box);
        inner.FillParent();
        label = inner.Owner().Add<Text>();
        label->SetFontSize(20);
        field->SetLabel(label);
        Device::SetClipboard("");
    }
    ~FieldTest() override
    {
        World::End();
        Input::Reset();
    }

    // Words of keys with their modifiers, "text" in quotes, and "<composition".
    void Type(std::string_view keys)
    {
        while (!keys.empty()) {
            if (keys[0] == ' ') {
                keys.remove_prefix(1);
            } else if (keys[0] == '"') {
                const size_t end = keys.find('"', 1);
                Input::Send({.kind = KeyEvent::Text, .text = std::string(keys.substr(1, end - 1))});
                keys.remove_prefix(end + 1);
            } else {
                std::string_view word = keys.substr(0, keys.find(' '));
                keys.remove_prefix(word.size());
                KeyEvent event{.kind = KeyEvent::Down};
                if (word[0] == '<') {
                    event = {.kind = KeyEvent::Composition, .text = std::string(word.substr(1)), .caret = 1};
                } else {
                    for (size_t plus; (plus = word.find('+')) != word.npos; word.remove_prefix(plus + 1)) {
                        event.shift |= word[0] == 'S';
                        event.control |= word[0] == 'C';
                    }
                    event.key = Key::FromName(word);
                    ASSERT_NE(event.key, 0) << word;
                }
                Input::Send(event);
            }
        }
        World::The().Frame();
    }
    // The text with | at the caret and [ at the other end of the selection.
    std::string State() const
    {
        std::u16string text = field->Units();
        const int caret = field->Caret(), anchor = field->Anchor();
        text.insert(size_t(std::max(caret, anchor)), caret >= anchor ? u"|" : u"[");
        if (caret != anchor)
            text.insert(size_t(std::min(caret, anchor)), caret < anchor ? u"|" : u"[");
        return common::FromUtf16(text);
    }

    std::vector<std::string> changes;
    Box* root;
    Canvas* canvas;
    InputField* field;
    Text* label;
};

TEST_F(FieldTest, KeysEditTheText)
{
    struct Case {
        const char* text; // before, with the caret at its end
        const char* keys;
        const char* after;
        bool isMultiline = false;
    };
    const Case cases[] = {
        {"", "\"李白\" \"ab\"", "李白ab|"},
        {"abc", "Left Left \"x\"", "ax|bc"},
        {"abc", "Home Delete End Backspace", "b|"},
        {"abc", "S+Left S+Left \"x\"", "ax|"},
        {"abc", "S+Home", "|abc["},
        {"abc", "C+a Left", "|abc"},
        {"abc", "C+a Right", "abc|"},
        {"abc", "C+a C+c Right C+v", "abcabc|"},
        {"abc", "S+Left C+x Home C+v", "c|ab"},
        {"abc", "Delete", "abc|"},
        {"a\xf0\x9f\x98\x80", "Backspace", "a|"},
        {"\xf0\x9f\x98\x80z", "Home Right \"-\"", "\xf0\x9f\x98\x80-|z"},
        {"two words", "C+Left C+Backspace", "|words"},
        {"two words", "Home C+Right", "two |words"},
        {"ab", "Up", "|ab"},
        {"ab", "Return", "ab|"},
        {"ab", "Return \"c\"", "ab\nc|", true},
        {"abcd\nef", "Up", "ab|cd\nef", true},
        {"ab\ncdef", "Up Home Down End", "ab\ncdef|", true},
        {"ab\ncd", "C+Home", "|ab\ncd", true},
        // An input method shows its text at the caret; the keys are its own until it is done.
        {"ab", "Left <ni", "a|b"},
        {"ab", "Left <ni Backspace Return \"你\"", "a你|b"},
        {"ab", "C+a <n \"你\" <", "你|"},
        {"ab", "<ni <", "ab|"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(fmt::format("{} + {}", one.text, one.keys));
        field->isMultiline = one.isMultiline;
        field->SetString(one.text);
        field->Activate();
        field->SetCaret(1000);
        field->SetAnchor(1000);
        Type(one.keys);
        EXPECT_EQ(State(), one.after);
        field->Deactivate();
    }
}

TEST_F(FieldTest, OnlyAcceptedCharactersArriveAndEachChangeIsToldOnce)
{
    field->Activate();
    field->characterLimit = 5;
    Type("\"abcdefg\"");
    Type("\"x\"");
    EXPECT_EQ(changes, (std::vector<std::string>{"abcde"}));
    field->SetString("1234567");
    field->SetString("12345");
    EXPECT_EQ(changes.back(), "12345");
    EXPECT_EQ(changes.size(), 2u);

    field->characterLimit = 0;
    field->allowed = Allowed::Digits;
    Device::SetClipboard("4a2\n");
    Type("C+a C+v");
    EXPECT_EQ(State(), "42|");
    Type("C+a \"x\""); // refused: the selection stays
    EXPECT_EQ(State(), "[42|");

    field->validate = [](char32_t character, int position, const std::u16string& text) {
        EXPECT_EQ(position, int(text.size()));
        return character >= '0' && character <= '9' ? 0 : character == 'q' ? U'Q' : character;
    };
    field->SetString("a1b2q");
    EXPECT_EQ(field->String(), "abQ");
    EXPECT_EQ(field->Caret(), 3);
    field->onChange = [&](const std::string&) { field->Owner().DestroyNow(); };
    Type("\"x\" \"y\" Left"); // the field ends in its own report
}

TEST_F(FieldTest, MaskedTextIsNeitherShownNorCopied)
{
    field->SetMasked(true);
    field->SetString("secret");
    field->Activate();
    Type("C+a C+c C+x");
    EXPECT_EQ(label->String(), "******");
    EXPECT_EQ(Device::Clipboard(), "");
    EXPECT_EQ(field->String(), "secret");
}

TEST_F(FieldTest, ALongLineFollowsTheCaret)
{
    const std::string text = "0123456789abcdefghijklmnopqrstuvwxyz国家国家国家国家国家国家";
    field->SetString(text);
    World::The().Frame();
    EXPECT_TRUE(text.starts_with(label->String()));
    field->Activate();
    Type("End");
    EXPECT_TRUE(text.ends_with(label->String()));
    EXPECT_LE(label->TextWidth(), 300);
    glm::vec2 from, to;
    EXPECT_TRUE(field->CaretPlace(field->Caret(), from, to));
    EXPECT_FALSE(field->CaretPlace(0, from, to));
    Type("Home");
    EXPECT_TRUE(text.starts_with(label->String()));
}

// The caret stands where the drawn characters meet, at every size and scale.
TEST_F(FieldTest, TheCaretStandsBetweenTheDrawnCharacters)
{
    const std::string text = "国i家W国l国";
    field->SetString(text);
    field->Activate();
    for (const glm::ivec2 screen : {glm::ivec2(400, 200), glm::ivec2(600, 300), glm::ivec2(1000, 500)})
        for (const int size : {12, 17, 20, 33})
            for (const ui::Align align : {ui::Align::UpperLeft, ui::Align::MiddleCentre}) {
                SCOPED_TRACE(fmt::format("{} {}", screen.x, size));
                Screen::Report(screen, screen, 96);
                canvas->SetScaling(Canvas::Scaling::Expand, {400, 200});
                label->SetFontSize(size);
                label->SetAlign(align);
                World::The().Frame();
                const std::vector<Vertex>& corners = label->DrawnMesh().Vertices();
                ASSERT_EQ(corners.size(), 7u * 4);
                for (int unit = 0; unit < 7; ++unit) {
                    glm::vec2 from, to, pixel;
                    ASSERT_TRUE(field->CaretPlace(unit, from, to));
                    // One unit of the picture's edge and of its overhang is fine.
                    EXPECT_GE(corners[size_t(unit) * 4].position.x, from.x - 2);
                    EXPECT_LE(corners[size_t(unit) * 4].position.x, from.x + float(size) / 5);
                    EXPECT_LE(corners[size_t(std::max(unit * 4 - 1, 0))].position.x, from.x + 3);
                    ASSERT_TRUE(label->Box().ToScreen(glm::mix(from, to, 0.5f), pixel));
                    EXPECT_EQ(field->UnitAt(pixel), unit);
                }
            }
}

TEST_F(FieldTest, PressesPutTheCaretAndDragsSelect)
{
    field->SetString("some words here");
    const auto middleOf = [&](int unit) {
        glm::vec2 from, to, pixel;
        EXPECT_TRUE(field->CaretPlace(unit, from, to) && label->Box().ToScreen(glm::mix(from, to, 0.5f), pixel));
        return pixel;
    };
    World::The().Frame();
    Input::Press(0, middleOf(5));
    World::The().Frame();
    EXPECT_TRUE(field->IsActive() && Input::IsTextInputOn());
    EXPECT_EQ(State(), "some |words here");
    Input::Move(0, middleOf(10));
    World::The().Frame();
    EXPECT_EQ(State(), "some [words| here");
    Input::Release(0, middleOf(10));
    World::The().Frame();

    for (int press = 0; press < 2; ++press) { // a double click
        Input::Press(0, middleOf(12));
        World::The().Frame();
        Input::Release(0, middleOf(12));
        World::The().Frame();
    }
    EXPECT_EQ(State(), "some words [here|");

    Input::Press(0, {390, 10}); // elsewhere
    World::The().Frame();
    EXPECT_FALSE(field->IsActive() || Input::IsTextInputOn());
}

// Any keys and presses in any order leave a sound field.
TEST_F(FieldTest, RandomTypingBreaksNothing)
{
    std::mt19937 random(3);
    const auto pick = [&](int count) { return int(random() % unsigned(count)); };
    constexpr const char* kTexts[] = {"a", "国", "\xf0\x9f\x98\x80", "two words", "\n", "\xff", ""};
    constexpr int kKeys[] = {Key::Backspace, Key::Delete, Key::Left, Key::Right, Key::Up,    Key::Down,
                             Key::Home,      Key::End,    'a',       'c',        'x',        'v',
                             Key::Return,    Key::Tab,    Key::F1,   Key::Space, Key::Escape};
    for (int step = 0; step < 3000; ++step) {
        if (step % 100 == 0) {
            field->isMultiline = pick(2);
            field->SetMasked(pick(4) == 0);
            field->characterLimit = pick(2) * 60;
            label->Owner().Get<Box>()->FillParent(float(pick(50)));
        }
        field->Activate();
        switch (pick(6)) {
        case 0:
            Input::Send({.kind = KeyEvent::Text, .text = kTexts[pick(std::size(kTexts))]});
            break;
        case 1:
            Input::Send({.kind = KeyEvent::Composition, .text = kTexts[pick(std::size(kTexts))], .caret = pick(4)});
            break;
        case 2:
            Input::Press(0, {pick(400), pick(200)});
            Input::Move(0, {pick(400), pick(200)});
            Input::Release(0, {pick(400), pick(200)});
            break;
        default:
            Input::Send({.kind = KeyEvent::Down,
                         .key = kKeys[pick(std::size(kKeys))],
                         .shift = pick(3) == 0,
                         .control = pick(3) == 0});
        }
        World::The().Frame();
        const std::u16string& text = field->Units();
        for (const int unit : {field->Caret(), field->Anchor()}) {
            ASSERT_TRUE(unit >= 0 && unit <= int(text.size())) << step;
            ASSERT_FALSE(unit < int(text.size()) && (text[size_t(unit)] & 0xfc00) == 0xdc00) << step;
        }
        ASSERT_TRUE(field->isMultiline || label->TextWidth() <= int(label->Box().Size().x)) << step;
        glm::vec2 from, to;
        ASSERT_TRUE(!field->IsActive() || field->CaretPlace(field->Caret(), from, to)) << step;
        if (text.size() > 200)
            field->SetString("");
    }
}

TEST_F(FieldTest, LinesBreakWhereReadersExpectIt)
{
    FontSize& font = Font::Default()->At(20);
    struct Case {
        const char* name;
        std::string text;
        int width;
        std::vector<std::string> lines;
    };
    const int han = font.Advance(U'国');
    const Case cases[] = {
        {"empty", "", 100, {""}},
        {"no width", "国国国\n国", 0, {"国国国", "国"}},
        {"between characters", "国国国国国", han * 2 + 5, {"国国", "国国", "国"}},
        {"exactly full", "国国\n国", han * 2, {"国国", "国"}},
        {"wider than the line", "国国", 3, {"国", "国"}},
        {"closing sign", "国国。国", han * 2, {"国", "国。", "国"}},
        {"blanks", "国国  国", han * 2, {"国国  ", "国"}},
        {"ends with a feed", "国\n", 100, {"国", ""}},
        {"broken bytes", "a\xff\xe5", 1000, {"a\xff\xe5"}},
    };
    std::vector<TextLine> lines;
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        BreakLines(font, one.text, one.width, lines);
        std::vector<std::string> parts;
        for (const TextLine& line : lines) {
            parts.push_back(one.text.substr(line.from, line.to - line.from));
            EXPECT_EQ(line.width, font.Width(parts.back()));
        }
        EXPECT_EQ(parts, one.lines);
    }
    for (const std::string text : {"a国\xf0\x9f\x98\x80z", ""})
        EXPECT_EQ(common::FromUtf16(common::ToUtf16(text)), text);
}

} // namespace
