// What every part of the interface shares: special looks of pictures, and where pointers are. Main thread only.
#pragma once

#include "engine/core/input.h"
#include "engine/gfx/material.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

#include <glm/vec2.hpp>

#include <memory>

class UIUtility {
public:
    using Material = std::shared_ptr<engine::Material>;

    // In design units from the upper left.
    static glm::vec2 GetLocalPosition(glm::vec2 pixel);
    static glm::vec2 GetLocalPosition(const engine::Touch& touch) { return GetLocalPosition(touch.position); }
    static glm::vec2 GetLocalPosition(const engine::ui::PointerEvent& event)
    {
        return GetLocalPosition(event.position);
    }
    static glm::vec2 GetPressLocalPosition(const engine::ui::PointerEvent& event)
    {
        return GetLocalPosition(event.pressPosition);
    }
    static int GetTouchID(const engine::ui::PointerEvent& event) { return event.finger; }

    // One for all; none while its shader is missing, and then pictures stay as they are.
    static const Material& GetGrayMat();
    static void SetUIGray(engine::ui::Graphic& image, bool gray);

    static bool HasMaterial(const engine::ui::Graphic& graphic, const Material& material)
    {
        return material && graphic.Material() == material;
    }
    // Back to the default one, when it has that one.
    static void RemoveMaterial(engine::ui::Graphic& graphic, const Material& material);

    // One for each key, made at its first use. Its values are those of whoever set them last.
    static const Material& GetColorEffectMat(int key);
    static void SetUIColorEffect(engine::ui::Graphic& image, float brightness, float saturation, float contrast,
                                 int key);
    static void RemoveUIColorEffect(engine::ui::Graphic& graphic, int key);
};
