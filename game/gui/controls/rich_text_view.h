// For the rich text's own sources.
#pragma once

#include "game/gui/controls/rich_text_items.h"

#include "engine/ui/graphic.h"

#include <array>

// The box behind a text, and the lines under or through it.
class TextBackground final : public engine::ui::Graphic {
public:
    struct Shape { // from the text's upper left corner, y down; no width, no shape
        int x = 0, y = 0, width = 0, height = 0;
        RDColor colour{0};
        friend bool operator==(const Shape&, const Shape&) = default;
    };
    TextBackground() { isPointerTarget = false; }
    void SetShapes(const std::array<Shape, 3>& shapes) { Set(m_shapes, shapes); }

protected:
    void FillMesh(engine::Mesh& mesh) override;
    bool IsCrisp() const override { return true; }
    bool TakesEffects() const override { return false; }
    bool LiesBelow() const override { return true; }

private:
    std::array<Shape, 3> m_shapes;
};
