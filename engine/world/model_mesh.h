// Meshes of the world: what a model's surface is made of. Filled on any thread; drawn and hit on the main thread.
#pragma once

#include "engine/gfx/picture.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace engine {

struct ModelVertex {
    glm::vec3 position{0};
    glm::vec3 normal{0, 1, 0};
    glm::vec2 uv{0};
    glm::vec2 lightUv{0}; // in the light map
    Pixel colour{255, 255, 255, 255};
    std::array<uint8_t, 4> bones{};   // of the renderer's list
    std::array<uint8_t, 4> weights{}; // 255 in all, or none where nothing bends
};

struct Sphere {
    glm::vec3 middle{0};
    float radius = 0;
};

class ModelMesh {
public:
    static constexpr size_t kMostBones = 64; // what every driver has room for

    struct Part { // drawn with one material
        uint32_t first = 0, count = 0;
    };

    // Seen from the front, triangles go clockwise.
    ModelMesh(std::vector<ModelVertex> vertices, std::vector<uint32_t> indices, std::vector<Part> parts = {});
    ~ModelMesh();
    ModelMesh(const ModelMesh&) = delete;
    ModelMesh& operator=(const ModelMesh&) = delete;

    // Square, 10 x 10, flat on the ground.
    static const std::shared_ptr<ModelMesh>& Plane();

    const std::vector<ModelVertex>& Vertices() const { return m_vertices; }
    const std::vector<uint32_t>& Indices() const { return m_indices; }
    const std::vector<Part>& Parts() const { return m_parts; }
    const Sphere& Around() const { return m_around; }
    const glm::vec3& Lowest() const { return m_lowest; }
    const glm::vec3& Highest() const { return m_highest; }

    // Where a ray meets the first triangle that looks towards its start: in lengths of `way`, at most `most`.
    std::optional<float> Hit(const glm::vec3& from, const glm::vec3& way, float most) const;
    // Whoever reads it on another thread spares the first rays the work.
    void PrepareForRays() const;

    // For the room that draws: makes it current, uploading it first when needed.
    void Bind();

private:
    struct Tree;
    struct Columns;
    void Divide() const;
    void DivideIntoColumns() const;
    float HitBoxes(const glm::vec3& from, const glm::vec3& way, float most) const;
    float HitColumn(const glm::vec3& from, const glm::vec3& way) const;

    std::vector<ModelVertex> m_vertices;
    std::vector<uint32_t> m_indices;
    std::vector<Part> m_parts;
    Sphere m_around;
    glm::vec3 m_lowest{0}, m_highest{0};
    mutable std::unique_ptr<Tree> m_tree;       // made for the first ray, if not before
    mutable std::unique_ptr<Columns> m_columns; // and for the first upright one
    unsigned m_array = 0, m_buffers[2] = {};
    uint32_t m_surface = 0;
};

} // namespace engine
