// Flat meshes of the interface: pictures, texts, and whatever a graphic or a mesh effect makes of them.
#pragma once

#include "engine/gfx/picture.h"

#include <glm/common.hpp>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include <cstdint>
#include <vector>

namespace engine {

// 0 to 1 for each channel, rounded.
inline Pixel ToPixel(const glm::vec4& colour)
{
    const glm::vec4 scaled = glm::clamp(colour, 0.f, 1.f) * 255.f + 0.5f;
    return {uint8_t(scaled.r), uint8_t(scaled.g), uint8_t(scaled.b), uint8_t(scaled.a)};
}

struct Vertex {
    glm::vec2 position{0}; // y up
    glm::vec2 uv{0};       // v up
    Pixel colour{255, 255, 255, 255};
};

// What only outlined texts carry.
struct VertexExtra {
    glm::vec2 uv1{0};
    glm::vec2 uv2{0};
    glm::vec2 uv3{0};
    glm::vec4 tangent{0};
};

class Mesh {
public:
    size_t VertexCount() const { return m_vertices.size(); }
    size_t TriangleCount() const { return m_indices.size() / 3; }
    bool IsEmpty() const { return m_indices.empty(); }
    bool HasExtras() const { return !m_extras.empty(); }

    void Clear();

    void Add(const Vertex& vertex) { m_vertices.push_back(vertex); }
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    // Four corners from the lower left, clockwise: two triangles that share the diagonal.
    void AddQuad(glm::vec2 from, glm::vec2 to, glm::vec2 uvFrom, glm::vec2 uvTo, Pixel colour);

    const std::vector<Vertex>& Vertices() const { return m_vertices; }
    std::vector<Vertex>& Vertices() { return m_vertices; }
    const std::vector<VertexExtra>& Extras() const { return m_extras; }
    const std::vector<uint32_t>& Indices() const { return m_indices; }

    // As a plain list, three vertices for each triangle, and back. The extras may be left out; else one for each
    // vertex.
    void ReadTriangles(std::vector<Vertex>& vertices) const;
    void WriteTriangles(std::vector<Vertex> vertices, std::vector<VertexExtra> extras = {});

private:
    std::vector<Vertex> m_vertices;
    std::vector<VertexExtra> m_extras; // none, or one for each vertex
    std::vector<uint32_t> m_indices;
};

} // namespace engine
