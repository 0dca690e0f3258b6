// Cameras look at the objects of some layers and draw them into the frame or into a target of their own. What is drawn
// is up to the rooms above: each registers its part. Main thread only.
#pragma once

#include "engine/core/game_object.h"
#include "engine/gfx/render_target.h"

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Camera final : public Component {
public:
    enum class Clear { Colour, Depth, Nothing }; // Colour clears the depth too

    uint32_t layers = ~0u; // one bit for each value of GameObject::layer, 0 to 31
    int order = 0;         // lower ones draw first
    Clear clear = Clear::Colour;
    glm::vec4 background{0};

    bool isOrthographic = false;
    float halfHeight = 5;   // orthographic: what is seen above the middle
    float fieldOfView = 60; // perspective: degrees from bottom to top
    float nearest = 0.3f;
    float farthest = 1000;

    // None is the frame.
    std::shared_ptr<RenderTarget> target;

    bool Sees(const GameObject& object) const { return layers >> (object.layer & 31) & 1; }
    // In pixels, of the target or of the frame.
    glm::ivec2 PixelSize() const;

    // It looks along its object's +z, with x to the right and y up. So the world is mirrored on its way to the driver:
    // triangles that are seen from the front go clockwise there.
    glm::mat4 ToView() const;
    glm::mat4 Projection() const;
    // Pixels from the lower left, and the distance in front of the camera (negative behind it).
    glm::vec3 ToScreen(const glm::vec3& worldPoint) const;
    // From the nearest plane through the pixel; `way` has length 1.
    void Ray(glm::vec2 pixel, glm::vec3& from, glm::vec3& way) const;

    // Draws now, whether it is enabled or not: once into a target, say.
    void Render();

    // The first live one that draws into the frame and shows the world: the object's tag is "MainCamera".
    static Camera* Main();

    void OnEnable() override;
    void OnDisable() override;
    // "layers", "order", "clear" ("colour", "depth", "nothing"), "background", "isOrthographic", "halfHeight",
    // "fieldOfView", "nearest", "farthest".
    bool SetField(std::string_view name, const nlohmann::json& value) override;
};

// What a frame is made of. Drawn in World's step Draw, when there is a surface.
class FrameParts {
public:
    using Part = std::shared_ptr<void>; // lives as long as the part shall be drawn
    // Drawn by each camera, lower orders first: the world has 0, the interface 100.
    [[nodiscard]] static Part ForCameras(int order, std::function<void(Camera&, RenderTarget&)> draw);
    // Drawn once, over what the cameras drew.
    [[nodiscard]] static Part OverAll(std::function<void(RenderTarget&)> draw);

    // All live cameras by their order, then what lies over them. Nothing when no camera changed and nobody called
    // Surface::Changed since the last time.
    static void DrawAll();
};

} // namespace engine
