// What lies over the whole world: light, fog, shadows, light maps; and drawing without an object. Main thread only.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/gfx/texture.h"
#include "engine/world/model_renderer.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <memory>
#include <vector>

namespace engine {

// Shines along its object's +z onto the objects of some layers. The strongest one that reaches an object lights it.
class Light final : public Component {
public:
    glm::vec3 colour{1};
    float intensity = 1;
    uint32_t layers = ~0u;

    static const std::vector<Light*>& All();
    static const Light* On(int layer); // none where it is dark
    void OnEnable() override;
    void OnDisable() override;
    // "colour" (three numbers), "intensity", "layers".
    bool SetField(std::string_view name, const nlohmann::json& value) override;
};

// What a scene's file says about the whole of it: holds as long as nothing else is said. On one object of the scene.
class SceneryLook final : public Component {
public:
    void OnWake() override;
    // "fog" (colour) and "fogRange" (two distances), "sky" and "ground" (colours), "lightMaps": how many there are.
    bool SetField(std::string_view name, const nlohmann::json& value) override;

private:
    glm::vec3 m_fog{0.5f}, m_sky{0.5f, 0.52f, 0.6f}, m_ground{0.35f, 0.3f, 0.32f};
    glm::vec2 m_fogRange{20, 60};
    bool m_hasFog = false;
    size_t m_lightMaps = 0;
};

struct LightMap {
    std::shared_ptr<Texture> colour, direction;
};

// Set the fields at any time; they hold from the next picture on.
struct Scenery {
    struct Fog {
        bool on = false;
        glm::vec3 colour{0.5f};
        float from = 20, to = 60; // distances: clear before, nothing but fog behind
        bool operator==(const Fog&) const = default;
    } fog;
    // Light without a direction: from above and from below.
    glm::vec3 sky{0.5f, 0.52f, 0.6f}, ground{0.35f, 0.3f, 0.32f};

    // Renderers with a material "Game/CastShadow" throw shadows onto those that receive them, where a camera sees the
    // ground at the middle's height.
    struct Shadows {
        bool on = true;
        bool fine = false; // twice the resolution
        glm::vec3 middle{0};
        glm::vec3 colour{0.42f, 0.40f, 0.55f}; // what the ground is multiplied with
        bool operator==(const Shadows&) const = default;
    } shadows;

    std::vector<LightMap> lightMaps;

    static Scenery& The();
    void Reset(); // for the next scene

    // In this frame only, as if an object of that layer had it.
    static void Draw(const std::shared_ptr<const FrozenModel>& model, const std::shared_ptr<Material>& material,
                     int layer);
    // Whether a camera saw something of it in the last picture; true while none was drawn.
    static bool WasSeen(const Sphere& sphere);
};

} // namespace engine
