// The outline around a window's text.
#pragma once

#include "engine/ui/graphic.h"

class RJOutline : public engine::ui::Outline {
public:
    // A new one is drawn half a unit wide, though it reads 1, until it gets another distance.
    RJOutline() : Outline(glm::vec2(0.5f)) {}

    int OutlineDistance() const { return m_distance; }
    void SetOutlineDistance(int distance)
    {
        m_distance = distance;
        SetWidth(float(distance));
    }

private:
    int m_distance = 1;
};
