/*
 * Edits a line or block of text with keys, pointer and input method, and shows it in a label.
 * OnSelectedFrame queues the frame's events and handles them one by one; ProcessKey and
 * ProcessText change the text through Insert and Delete, and RefreshLabel then lays it out and
 * asks for new marks. Text is held in UTF-16 units, and caret and anchor are places between units,
 * with the selection between the two. They must stay within the text and never split a pair, which
 * Snap sees to. An unfinished composition is kept apart from the text and joined to it only for
 * display.
 */
#include "engine/ui/input_field.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/game_object.h"

#include <algorithm>
#include <cmath>

namespace engine::ui {
namespace {

constexpr double kBlinkTime = 0.5; // shown that long, then hidden that long
constexpr glm::vec4 kSelectionColour(0.25f, 0.5f, 0.95f, 0.6f);

// The second unit of a character that takes two. A caret right before one would split the
// character.
bool IsLowHalf(char16_t unit)
{
    return (unit & 0xfc00) == 0xdc00;
}

// Words are runs of one kind.
int KindOf(char16_t unit)
{
    // 0 is blank, 1 letters, digits and underscore, 2 other ASCII signs, 3 all beyond ASCII. Both
    // halves of a pair are of kind 3, so the end of a run never splits one.
    if (unit <= ' ' || unit == 0x3000)
        return 0;
    if (unit < 0x80)
        return std::isalnum(unit) || unit == '_' ? 1 : 2;
    return 3;
}

} // namespace

// Drawn below the text, on the same object.
class FieldMarks final : public Graphic {
public:
    explicit FieldMarks(InputField& field) : m_field(&field) { isPointerTarget = false; }

protected:
    void FillMesh(engine::Mesh& mesh) override
    {
        // The marks live on the label's object and can outlast the field.
        if (m_field)
            m_field->FillMarks(mesh);
    }
    bool IsCrisp() const override { return true; }
    // An outline meant for the text would otherwise work on the caret and the selection too.
    bool TakesEffects() const override { return false; }
    bool LiesBelow() const override { return true; }

private:
    Ref<InputField> m_field;
};

// ---- Text

void InputField::SetString(std::string_view utf8)
{
    std::u16string text = common::ToUtf16(utf8);
    if (text == m_text)
        return;
    std::erase(text, u'\0');
    // Counted in units, so a character outside the basic plane uses up two. Zero or less means no
    // limit.
    const size_t limit = characterLimit > 0 ? size_t(characterLimit) : text.npos;
    // Without a filter, Accept isn't asked and the text is only cut to the limit.
    if (validate || allowed != Allowed::Anything) {
        std::u16string accepted;
        for (size_t i = 0; i < text.size(); ++i) {
            const bool isPair = i + 1 < text.size() && IsLowHalf(text[i + 1]);
            size_t at = 0;
            const char32_t character = Accept(
                common::NextCharacter(common::FromUtf16(std::u16string_view(text).substr(i, isPair ? 2 : 1)), at),
                int(accepted.size()), accepted);
            i += isPair;
            std::string one;
            if (character)
                common::AppendCharacter(one, character);
            const std::u16string units = common::ToUtf16(one);
            // A character of two units that doesn't fit is left out whole.
            if (accepted.size() + units.size() > limit)
                break;
            accepted += units;
        }
        m_caret = m_anchor = int(text.size());
        text = std::move(accepted);
    } else if (text.size() > limit) {
        // If the first unit to go is a second half, its first half goes too: with a limit of 3,
        // two letters and an emoji become two letters.
        text.resize(IsLowHalf(text[limit]) ? limit - 1 : limit);
    }
    m_composition.clear();
    TakeText(std::move(text));
}

void InputField::TakeText(std::u16string text)
{
    m_text = std::move(text);
    // The new text may be shorter or have a pair at the old place. This comes before the report,
    // so the callback finds a caret that fits.
    m_caret = Snap(m_caret);
    m_anchor = Snap(m_anchor);
    ReportChange();
    RefreshLabel();
}

void InputField::ReportChange()
{
    if (const std::function<void(const std::string&)> call = onChange) // a copy: it may be replaced in its own call
        call(String());
}

// Returns the character to take, perhaps another one, or 0 for none.
char32_t InputField::Accept(char32_t character, int position, const std::u16string& text) const
{
    if (character == '\t')
        character = ' ';
    // Comes before validate, which thus never sees control characters except a line break in a
    // multiline field. Of a pasted "\r\n" only the "\n" is left.
    if (character == '\n' ? !isMultiline : character < ' ' || character == 127)
        return 0;
    // Replaces the check of allowed, it doesn't add to it.
    if (validate)
        return validate(character, position, text);
    const bool isDigit = character >= '0' && character <= '9';
    const bool isLetter = character < 128 && std::isalpha(int(character));
    switch (allowed) {
    case Allowed::Anything:
        return character;
    case Allowed::Digits:
        return isDigit ? character : 0;
    case Allowed::DigitsAndLetters:
        return isDigit || isLetter ? character : 0;
    }
    return 0;
}

// In place of the selection. What isn't accepted leaves everything as it was.
bool InputField::Insert(std::u16string_view added)
{
    const int from = std::min(m_caret, m_anchor), to = std::max(m_caret, m_anchor);
    // Works on a copy, so that the selection survives when nothing is accepted. Callers refresh
    // the label themselves.
    std::u16string text = m_text;
    text.erase(size_t(from), size_t(to - from));
    int at = from;
    const std::string utf8 = common::FromUtf16(added);
    for (size_t i = 0; i < utf8.size();) {
        // NextCharacter moves i on. The validator gets the text as it stands by then, without the
        // selection and with what was already added.
        const char32_t character = Accept(common::NextCharacter(utf8, i), at, text);
        if (!character)
            continue;
        std::string one;
        common::AppendCharacter(one, character);
        const std::u16string units = common::ToUtf16(one);
        // The selection is already gone from the count, so a full field can still have a part
        // replaced.
        if (characterLimit > 0 && text.size() + units.size() > size_t(characterLimit))
            break;
        text.insert(size_t(at), units);
        at += int(units.size());
    }
    if (at == from)
        return false;
    m_caret = m_anchor = at;
    // Typing the same letter over itself moves the caret but is no change to report.
    const bool isOther = text != m_text;
    m_text = std::move(text);
    if (isOther)
        ReportChange();
    return true;
}

bool InputField::Delete(int from, int to)
{
    // Covers Backspace at the start and Delete at the end, where both places are the same. The two
    // must lie between whole characters, as Next, Previous and Snap return them.
    if (from >= to)
        return false;
    m_text.erase(size_t(from), size_t(to - from));
    m_caret = m_anchor = from;
    ReportChange();
    return true;
}

bool InputField::DeleteSelection()
{
    return Delete(std::min(m_caret, m_anchor), std::max(m_caret, m_anchor));
}

void InputField::Append(char32_t character)
{
    std::string one;
    common::AppendCharacter(one, character);
    // Goes in at the caret and in place of the selection, by the same rules as typed text.
    Insert(common::ToUtf16(one));
    RefreshLabel();
}

void InputField::SetMasked(bool on)
{
    if (on == m_isMasked)
        return;
    m_isMasked = on;
    RefreshLabel();
}

// ---- Caret

int InputField::Snap(int unit) const
{
    unit = std::clamp(unit, 0, int(m_text.size()));
    // Goes back by one from the middle of a pair. The end of the text needs no check, as no unit
    // follows it.
    return unit > 0 && unit < int(m_text.size()) && IsLowHalf(m_text[size_t(unit)]) ? unit - 1 : unit;
}

void InputField::SetCaret(int unit)
{
    if (Snap(unit) == m_caret)
        return;
    // The anchor stays, so this can open or change a selection; MoveCaret can close it.
    m_caret = Snap(unit);
    RefreshLabel();
}

void InputField::SetAnchor(int unit)
{
    if (Snap(unit) == m_anchor)
        return;
    m_anchor = Snap(unit);
    RefreshLabel();
}

void InputField::SelectAll()
{
    m_anchor = 0;
    m_caret = int(m_text.size());
    RefreshLabel();
}

void InputField::MoveCaret(int unit, bool selects)
{
    m_caret = Snap(unit);
    if (!selects)
        m_anchor = m_caret;
    RefreshLabel();
}

int InputField::Next(int unit, bool isWord) const
{
    const int size = int(m_text.size());
    if (!isWord)
        return unit + 1 < size && IsLowHalf(m_text[size_t(unit) + 1]) ? unit + 2 : std::min(unit + 1, size);
    // Passes the run at the caret, then the blanks behind it: in "ab  cd" from 0 to 4.
    const int kind = unit < size ? KindOf(m_text[size_t(unit)]) : 0;
    while (unit < size && KindOf(m_text[size_t(unit)]) == kind)
        ++unit;
    while (unit < size && KindOf(m_text[size_t(unit)]) == 0)
        ++unit;
    return unit;
}

int InputField::Previous(int unit, bool isWord) const
{
    if (!isWord)
        return Snap(unit - 1);
    // The other way round, blanks first and then the run, so it stops at the start of a word: in
    // "ab  cd" from 6 to 4, then to 0.
    while (unit > 0 && KindOf(m_text[size_t(unit) - 1]) == 0)
        --unit;
    const int kind = unit > 0 ? KindOf(m_text[size_t(unit) - 1]) : 0;
    while (unit > 0 && KindOf(m_text[size_t(unit) - 1]) == kind)
        --unit;
    return unit;
}

void InputField::SelectWord(int unit)
{
    // Masked text shows no words to choose from. Empty text has to leave here, since there is no
    // unit to look at below.
    if (m_isMasked || m_text.empty())
        return SelectAll();
    const int size = int(m_text.size());
    // A press behind the last character means the word that ends there.
    const int at = std::min(unit, size - 1);
    const int kind = KindOf(m_text[size_t(at)]);
    int from = at, to = at;
    while (from > 0 && KindOf(m_text[size_t(from) - 1]) == kind)
        --from;
    while (to < size && KindOf(m_text[size_t(to)]) == kind)
        ++to;
    m_anchor = from;
    m_caret = to;
    RefreshLabel();
}

// ---- Keys

void InputField::CollectEvents()
{
    for (const KeyEvent& event : Input::KeyEvents())
        if (event.kind != KeyEvent::Up)
            events.push_back({event.kind == KeyEvent::Down   ? Event::KeyDown
                              : event.kind == KeyEvent::Text ? Event::Text
                                                             : Event::Composition,
                              event});
}

void InputField::OnSelectedFrame()
{
    CollectEvents();
    const Ref<InputField> self = this; // a callback may end it
    while (self && IsActive() && !events.empty()) {
        // Taken out before it is handled, since a callback may select the field anew and OnSelect
        // clears the queue.
        const Event event = std::move(events.front());
        events.pop_front();
        // Events are dropped while input is off, not kept for later.
        if (!acceptsInput)
            continue;
        switch (event.kind) {
        case Event::KeyDown:
            if (!m_composition.empty()) // the input method's own keys
                break;
            if (ProcessKey(event.key) == KeyResult::Finish && self) {
                // Comes before the callback, so that a field selected in there stays selected.
                // Escape ends the input too, but without the callback.
                Deactivate();
                if (const std::function<void()> call = onFinish; call && self && event.key.key != Key::Escape)
                    call();
            }
            break;
        case Event::Text:
            ProcessText(event.key.text);
            break;
        case Event::Composition:
            // The first composed text replaces the selection, as typed text does. Deleting reports
            // a change, and that callback may end the field.
            if (!event.key.text.empty() && HasSelection())
                DeleteSelection();
            if (!self)
                return;
            m_composition = common::ToUtf16(event.key.text);
            m_compositionCaret = 0;
            // The event counts the caret in characters, the field in units: behind two characters,
            // one of them above 0xffff, it is 3.
            for (size_t at = 0, i = 0; at < event.key.text.size() && int(i) < event.key.caret; ++i)
                m_compositionCaret += common::NextCharacter(event.key.text, at) > 0xffff ? 2 : 1;
            RefreshLabel();
            break;
        case Event::SelectAll:
            SelectAll();
            break;
        }
    }
    if (!self)
        return;
    // What is left when the field lost the selection must not reach it the next time.
    events.clear();
    // Counts from the last refresh, so the caret shows right after each edit or move. 0.7 seconds
    // later it is hidden, after 1.2 shown again.
    const bool isShown = IsActive() && std::fmod(Clock::Now() - m_caretSince, 2 * kBlinkTime) < kBlinkTime;
    if (isShown != m_isCaretShown && m_marks) {
        m_isCaretShown = isShown;
        m_marks->MeshChanged();
    }
}

void InputField::ProcessText(std::string_view utf8)
{
    // The finished text takes the composition's place; left in, it would be displayed beside it.
    m_composition.clear();
    Insert(common::ToUtf16(utf8));
    RefreshLabel();
}

InputField::KeyResult InputField::ProcessKey(const KeyEvent& event)
{
    const int from = std::min(m_caret, m_anchor), to = std::max(m_caret, m_anchor);
    const bool hasSelection = from != to;
    switch (event.key) {
    case Key::Return:
    case Key::KeypadEnter:
        if (!isMultiline)
            return KeyResult::Finish;
        Insert(u"\n");
        break;
    case Key::Escape:
        return KeyResult::Finish;
    case Key::Backspace:
        hasSelection ? DeleteSelection() : Delete(Previous(m_caret, event.control), m_caret);
        break;
    case Key::Delete:
        hasSelection ? DeleteSelection() : Delete(m_caret, Next(m_caret, event.control));
        break;
    case Key::Left:
        // With a selection and no shift, the caret only goes to the end on that side, without a
        // further step. Right does the same with the other end.
        MoveCaret(hasSelection && !event.shift ? from : Previous(m_caret, event.control), event.shift);
        break;
    case Key::Right:
        MoveCaret(hasSelection && !event.shift ? to : Next(m_caret, event.control), event.shift);
        break;
    case Key::Up:
    case Key::Down:
        // Lines exist only in the layout, so without a label there is nowhere to go.
        if (m_label)
            MoveCaret(m_view.UnitLinesAway(*m_label, m_caret, event.key == Key::Up ? -1 : 1), event.shift);
        break;
    case Key::Home:
        MoveCaret(isMultiline && !event.control ? m_view.LineStart(m_caret) : 0, event.shift);
        break;
    case Key::End:
        MoveCaret(isMultiline && !event.control ? m_view.LineEnd(m_caret) : int(m_text.size()), event.shift);
        break;
    // These letters act only with control; as characters they come in text events.
    case 'a':
        if (event.control)
            SelectAll();
        break;
    case 'c':
    case 'x':
        if (!event.control || !hasSelection || m_isMasked)
            break;
        Device::SetClipboard(common::FromUtf16(std::u16string_view(m_text).substr(size_t(from), size_t(to - from))));
        if (event.key == 'x')
            DeleteSelection();
        break;
    case 'v':
        if (event.control)
            Insert(common::ToUtf16(Device::Clipboard()));
        break;
    default:
        // Keys without a meaning here leave early, so they don't restart the blinking.
        return KeyResult::Continue;
    }
    RefreshLabel();
    return KeyResult::Continue;
}

// ---- Focus and pointer

bool InputField::IsActive() const
{
    // The input module alone knows what is selected. With no flag kept here, the two can't
    // disagree.
    const InputModule* const module = InputModule::Current();
    return module && module->Selected() == this;
}

void InputField::Activate()
{
    if (InputModule* const module = InputModule::Current(); module && acceptsInput && IsLive())
        module->Select(this);
}

void InputField::Deactivate()
{
    if (IsActive())
        InputModule::Current()->Select(nullptr);
}

void InputField::OnSelect()
{
    events.clear();
    Input::StartTextInput();
    RefreshLabel();
}

void InputField::OnDeselect()
{
    // An unfinished composition is thrown away, not taken into the text. The caret stays where it
    // was, but the selection is closed.
    m_composition.clear();
    m_anchor = m_caret;
    Input::StopTextInput();
    RefreshLabel();
}

void InputField::OnDisable()
{
    Deactivate();
}

void InputField::OnDestroy()
{
    // Takes the marks off the label's object, where they would stay behind.
    SetLabel(nullptr);
}

bool InputField::OnPress(const PointerEvent& event)
{
    if (!acceptsInput)
        return false;
    Activate();
    m_composition.clear();
    const int unit = UnitAt(event.position);
    if (event.clicks >= 3)
        SelectAll();
    else if (event.clicks == 2)
        SelectWord(unit);
    else
        MoveCaret(unit, Input::IsKeyHeld(Key::LeftShift) || Input::IsKeyHeld(Key::RightShift));
    return true;
}

void InputField::OnDrag(const PointerEvent& event)
{
    // The anchor stays where the press put it, so the selection spans from there to the pointer.
    MoveCaret(UnitAt(event.position), true);
}

void InputField::OnRelease(const PointerEvent&) {}

void InputField::OnClick(const PointerEvent&) {}

// ---- What is seen

void InputField::SetLabel(Text* text)
{
    if (m_label == text)
        return;
    // The marks stand on the old label's object, so they can't move along and are made anew on the
    // next one.
    if (m_marks)
        GameObject::Destroy(m_marks.Get());
    m_label = text;
    m_marks = text ? text->Owner().Add<FieldMarks>(*this) : nullptr;
    RefreshLabel();
}

int InputField::ToDisplayed(int unit) const
{
    // With "abcd", the caret at 2 and "xy" composed with its own caret at 1, "abxycd" is
    // displayed: 1 stays 1, 2 becomes 3 and 3 becomes 5.
    if (m_composition.empty() || unit < m_caret)
        return unit;
    return unit == m_caret ? unit + m_compositionCaret : unit + int(m_composition.size());
}

int InputField::FromDisplayed(int unit) const
{
    // The way back: places within the composition all become the caret. In the same example 3 and
    // 4 give 2, and 5 gives 3.
    return unit <= m_caret ? unit : std::max(m_caret, unit - int(m_composition.size()));
}

void InputField::RefreshLabel()
{
    Text* label = m_label.Get();
    if (!label)
        return;
    std::u16string displayed = m_text;
    displayed.insert(size_t(m_caret), m_composition);
    // One star for each unit, not each character, so places in the text and in the display still
    // match.
    if (m_isMasked)
        displayed.assign(displayed.size(), u'*');
    m_view.LayOut(*label, std::move(displayed), IsActive() ? ToDisplayed(m_caret) : -1, isMultiline);

    m_caretSince = Clock::Now();
    m_isCaretShown = IsActive();
    if (m_marks)
        m_marks->MeshChanged();
    // Only the selected field may say where text is being entered, or others would overwrite its
    // place.
    if (!IsActive())
        return;
    glm::vec2 from(0), to(0), fromPixel(0), toPixel(0);
    if (CaretPlace(m_caret, from, to)) {
        label->Box().ToScreen(from, fromPixel);
        label->Box().ToScreen(to, toPixel);
    }
    Input::SetTextInputArea(fromPixel, toPixel);
}

int InputField::UnitAt(glm::vec2 pixel) const
{
    glm::vec2 point;
    // Without a label or a point on it, the caret's own place is the answer, so a press or drag
    // moves nothing.
    if (!m_label || !m_label->Box().FromScreen(pixel, point))
        return m_caret;
    return Snap(FromDisplayed(m_view.UnitAt(*m_label, point)));
}

bool InputField::CaretPlace(int unit, glm::vec2& from, glm::vec2& to) const
{
    return m_label && m_view.CaretPlace(*m_label, ToDisplayed(unit), from, to);
}

void InputField::FillMarks(engine::Mesh& mesh)
{
    const Text* label = m_label.Get();
    if (!label)
        return;
    // Comes before any mark is added, since the stripes and the caret take their places from the
    // layout.
    if (m_view.IsStaleFor(*label))
        RefreshLabel();
    if (!IsActive())
        return;
    const Pixel colour = ToPixel(label->Colour());
    if (HasSelection())
        m_view.AddStripe(*label, ToDisplayed(std::min(m_caret, m_anchor)), ToDisplayed(std::max(m_caret, m_anchor)), 0,
                         float(label->Measure().LineHeight()), ToPixel(kSelectionColour), mesh);
    // The composition starts at the caret, so these are displayed places already and need no
    // ToDisplayed.
    m_view.AddStripe(*label, m_caret, m_caret + int(m_composition.size()), 0, 1, colour, mesh);
    glm::vec2 from, to;
    // Added last, so it lies above the selection. One unit to each side makes it two wide.
    if (m_isCaretShown && CaretPlace(m_caret, from, to))
        mesh.AddQuad(from - glm::vec2(1, 0), to + glm::vec2(1, 0), {0, 0}, {1, 1}, colour);
}

} // namespace engine::ui
