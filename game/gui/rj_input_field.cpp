#include "game/gui/rj_input_field.h"

#include "game/gui/rd_canvas.h"
#include "game/gui/rj_control.h"
#include "game/gui/ui_manager.h"

#include <utility>

using engine::ui::InputField;
using engine::ui::PointerEvent;

bool RJInputField::OnPress(const PointerEvent& event)
{
    RDCanvas* canvas = UIManager::The().GetDeskTopM();
    if (!canvas)
        return false;
    m_hasPress = false;
    canvas->PointerDown(event);
    return true;
}

void RJInputField::PointerDown()
{
    RDCanvas* canvas = UIManager::The().GetDeskTopM();
    if (const auto event = canvas ? std::exchange(canvas->PointerDownEvent, std::nullopt) : std::nullopt) {
        m_hasPress = InputField::OnPress(*event);
        if (std::exchange(m_begins, false) && onBegin)
            onBegin();
    }
}

void RJInputField::OnSelect()
{
    InputField::OnSelect();
    m_begins = true;
    if (onBegin)
        onBegin();
}

// A window that lies above and took the press gets the rest of it too.
void RJInputField::OnDrag(const PointerEvent& event)
{
    const RDCanvas* canvas = UIManager::The().GetDeskTopM();
    if (m_hasPress)
        InputField::OnDrag(event);
    else if (canvas && canvas->GetControl())
        canvas->GetControl()->OnDrag(event);
}

void RJInputField::OnRelease(const PointerEvent& event)
{
    if (RDCanvas* canvas = UIManager::The().GetDeskTopM())
        canvas->PointerUp(event);
}

void RJInputField::PointerUp()
{
    RDCanvas* canvas = UIManager::The().GetDeskTopM();
    if (const auto event = canvas ? std::exchange(canvas->PointerUpEvent, std::nullopt) : std::nullopt)
        InputField::OnRelease(*event);
}

InputField::KeyResult RJInputField::ProcessKey(const engine::KeyEvent& event)
{
    return PreventKeyPress && PreventKeyPress(event) ? KeyResult::Continue : InputField::ProcessKey(event);
}

void RJInputField::MoveToCurSorPos(int unit)
{
    SetCaret(unit);
    SetAnchor(unit);
}

void RJInputField::AppendString(char32_t character)
{
    m_AppendText.push_back(character);
}

void RJInputField::OnLateFrame()
{
    const engine::Ref<RJInputField> self = this; // a handler may end it
    while (self && !m_AppendText.empty()) {
        const char32_t character = m_AppendText.front();
        m_AppendText.pop_front();
        Append(character);
    }
}
