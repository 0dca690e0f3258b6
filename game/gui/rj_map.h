// A picture in a layout of the engine's own editor that tells when it is pressed and clicked, unless a dialog lies
// above all.
#pragma once

#include "game/gui/rj_image.h"

#include "engine/ui/pointer.h"

#include <functional>

class RJMap : public RJImage, public engine::ui::PointerHandler {
public:
    // mouse_lbDown or mouse_lbClick, and where on the screen, as windows count.
    using TouchEvent = std::function<void(int event, const engine::ui::PointerEvent&, glm::vec2 point, int touchID)>;
    TouchEvent onDown, onClick;

    bool OnPress(const engine::ui::PointerEvent& event) override;
    void OnClick(const engine::ui::PointerEvent& event) override;

private:
    void Tell(const TouchEvent& call, int kind, const engine::ui::PointerEvent& event) const;
};
