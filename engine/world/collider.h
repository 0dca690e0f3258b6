// What rays meet. Nothing falls or collides. Main thread only.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/game_object.h"
#include "engine/world/model_mesh.h"

#include <glm/vec3.hpp>

#include <limits>
#include <memory>
#include <optional>
#include <vector>

namespace engine {

class Collider final : public Component {
public:
    enum class Shape : uint8_t { Box, Capsule, Mesh };

    Shape shape = Shape::Box;
    glm::vec3 middle{0};
    glm::vec3 size{1};               // of a box
    float radius = 0.5f, height = 2; // of a capsule, along y, its round ends included
    std::shared_ptr<ModelMesh> mesh; // else the one of the object's renderer

    // `way` has length 1. The distance, at most `most`, whether it is enabled or not.
    std::optional<float> Hit(const glm::vec3& from, const glm::vec3& way,
                             float most = std::numeric_limits<float>::infinity()) const;
    // The upright box around it.
    void Bounds(glm::vec3& lowest, glm::vec3& highest) const;
    bool BoundsContain(const glm::vec3& point) const;

    void OnEnable() override;
    void OnDisable() override;
    // "shape" ("box", "capsule", "mesh"), "middle", "size", "radius", "height".
    bool SetField(std::string_view name, const nlohmann::json& value) override;

private:
    const ModelMesh* Surface() const;
};

// Against all live colliders.
struct Rays {
    struct Hit {
        Collider* collider;
        glm::vec3 point;
        float distance;
    };
    // `way` has length 1. The nearest one, or all with the nearest first. `layers` has one bit for each.
    static std::optional<Hit> Cast(const glm::vec3& from, const glm::vec3& way, float most, uint32_t layers);
    static void CastAll(const glm::vec3& from, const glm::vec3& way, float most, uint32_t layers,
                        std::vector<Hit>& hits);
};

} // namespace engine
