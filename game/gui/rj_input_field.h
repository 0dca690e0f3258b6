// The typing part of a text box. What is pressed on it travels through the windows first, since others may lie above
// it; the box that the press comes to passes it back.
#pragma once

#include "engine/ui/input_field.h"

#include <deque>
#include <functional>

class RJInputField : public engine::ui::InputField {
public:
    // Asked for each key: true leaves it to others.
    std::function<bool(const engine::KeyEvent&)> PreventKeyPress;

    // Typing begins here. Asked again for the first press, which has put the caret then.
    std::function<void()> onBegin;

    // The press or release under way has reached the box.
    void PointerDown();
    void PointerUp();

    // As if it were typed. Comes in at the end of the frame.
    void AppendString(char32_t character);
    int GetTextPos() const { return Caret(); }
    // Nothing is selected then.
    void MoveToCurSorPos(int unit);

    bool OnPress(const engine::ui::PointerEvent& event) override;
    void OnDrag(const engine::ui::PointerEvent& event) override;
    void OnRelease(const engine::ui::PointerEvent& event) override;
    void OnSelect() override;
    void OnLateFrame() override;

protected:
    KeyResult ProcessKey(const engine::KeyEvent& event) override;

private:
    std::deque<char32_t> m_AppendText;
    bool m_hasPress = false; // its own, not that of a window above
    bool m_begins = false;   // nobody has pressed here since it was chosen
};
