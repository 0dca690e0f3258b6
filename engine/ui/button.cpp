#include "engine/ui/button.h"

namespace engine::ui {

bool Button::OnPress(const PointerEvent&)
{
    m_isPressed = true;
    return true;
}

void Button::OnRelease(const PointerEvent&)
{
    m_isPressed = false;
}

void Button::OnClick(const PointerEvent&)
{
    if (const std::function<void()> call = onClick) // a copy: it may destroy the button
        call();
}

} // namespace engine::ui
