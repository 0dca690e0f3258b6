// A text that people type. Its caret and selection count UTF-16 units and never stand inside a character.
//
// The field shows its text in a Text, mostly on a child object, and draws caret, selection and what an input method is
// at there too. It takes the presses on its object and all below it. Main thread only.
#pragma once

#include "common/encoding.h"
#include "engine/core/behaviour.h"
#include "engine/core/input.h"
#include "engine/ui/field_view.h"
#include "engine/ui/pointer.h"

#include <deque>
#include <functional>
#include <string>
#include <string_view>

namespace engine::ui {

class FieldMarks; // caret and selection

// What may be typed.
enum class Allowed { Anything, Digits, DigitsAndLetters };

class InputField : public Behaviour, public PointerHandler, public Selectable {
public:
    // A new text goes through validation and limit like a typed one, and is reported. An equal one does nothing.
    std::string String() const { return common::FromUtf16(m_text); }
    virtual void SetString(std::string_view utf8);
    // UTF-16, as the caret counts.
    const std::u16string& Units() const { return m_text; }

    // Both are clamped to the text. What lies between them is selected.
    int Caret() const { return m_caret; }
    int Anchor() const { return m_anchor; }
    void SetCaret(int unit); // leaves the anchor
    void SetAnchor(int unit);
    bool HasSelection() const { return m_caret != m_anchor; }
    void SelectAll();

    int characterLimit = 0; // in UTF-16 units; 0 is none
    bool isMultiline = false;
    bool acceptsInput = true;
    Allowed allowed = Allowed::Anything;
    // Answers the character to take in its place, or 0 for none. Counts in place of `allowed`.
    std::function<char32_t(char32_t character, int position, const std::u16string& text)> validate;
    // Once for each accepted change.
    std::function<void(const std::string& utf8)> onChange;
    // Return in a field of one line.
    std::function<void()> onFinish;

    void SetMasked(bool on);

    // May be another one at any time, or none.
    void SetLabel(Text* label);
    Text* Label() const { return m_label.Get(); }

    // Typed text reaches the field that is selected.
    void Activate();
    void Deactivate();
    bool IsActive() const;

    // At the caret, in place of the selection.
    void Append(char32_t character);
    void RefreshLabel();

    struct Event {
        enum Kind { KeyDown, Text, Composition, SelectAll } kind = KeyDown;
        KeyEvent key;
    };
    // Those of this frame, while it is active. Further ones may be put in.
    std::deque<Event> events;

    enum class KeyResult { Continue, Finish };
    virtual KeyResult ProcessKey(const KeyEvent& event);
    virtual void ProcessText(std::string_view utf8);

    // A press puts the caret and activates, a drag selects, a double click selects a word.
    bool OnPress(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;
    void OnClick(const PointerEvent& event) override;

    void OnSelect() override;
    void OnDeselect() override;
    void OnSelectedFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

    // The unit before which the caret would stand for a point of the screen.
    int UnitAt(glm::vec2 pixel) const;
    // Lower and upper end of the caret at a unit, in the shown text's own space. False when it is out of view.
    bool CaretPlace(int unit, glm::vec2& from, glm::vec2& to) const;

protected:
    // Stores a text as it is, clamps caret and anchor, reports and refreshes.
    void TakeText(std::u16string text);
    // Puts the frame's keys into `events`.
    void CollectEvents();

private:
    friend class FieldMarks;

    void ReportChange();
    char32_t Accept(char32_t character, int position, const std::u16string& text) const;
    bool Insert(std::u16string_view text);
    bool DeleteSelection();
    bool Delete(int from, int to);
    void MoveCaret(int unit, bool selects);
    void SelectWord(int unit);
    int Next(int unit, bool isWord = false) const;
    int Previous(int unit, bool isWord = false) const;
    int Snap(int unit) const;

    // What is displayed has the composition in it, and stars in place of a masked text.
    int ToDisplayed(int unit) const;
    int FromDisplayed(int unit) const;
    void FillMarks(engine::Mesh& mesh);

    std::u16string m_text;
    std::u16string m_composition; // of an input method, at the caret
    int m_compositionCaret = 0;
    int m_caret = 0;
    int m_anchor = 0;
    bool m_isMasked = false;
    bool m_isCaretShown = false;
    double m_caretSince = 0; // it blinks from here on
    FieldView m_view;
    Ref<Text> m_label;
    Ref<FieldMarks> m_marks;
};

} // namespace engine::ui
