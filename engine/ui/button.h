// Something to click on.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/ui/pointer.h"

#include <functional>

namespace engine::ui {

// Takes presses on the graphics of its object and below. A click is a press and a release on it.
class Button : public Component, public PointerHandler {
public:
    std::function<void()> onClick; // may be replaced or emptied at any time
    bool IsPressed() const { return m_isPressed; }

    bool OnPress(const PointerEvent&) override;
    void OnRelease(const PointerEvent&) override;
    void OnClick(const PointerEvent&) override;
    void OnDisable() override { m_isPressed = false; }

private:
    bool m_isPressed = false;
};

} // namespace engine::ui
