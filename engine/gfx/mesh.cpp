/*
 * Keeps triangles as threes of indices into a vertex list, so corners can be shared. The Add
 * methods only append, and TriangleCount takes each three indices as one triangle. ReadTriangles
 * unfolds this into a plain vertex list that can be changed freely, and WriteTriangles takes such
 * a list back with indices that simply count up.
 */
#include "engine/gfx/mesh.h"

namespace engine {

void Mesh::Clear()
{
    m_vertices.clear();
    m_extras.clear();
    m_indices.clear();
}

void Mesh::AddTriangle(uint32_t a, uint32_t b, uint32_t c)
{
    m_indices.push_back(a);
    m_indices.push_back(b);
    m_indices.push_back(c);
}

void Mesh::AddQuad(glm::vec2 from, glm::vec2 to, glm::vec2 uvFrom, glm::vec2 uvTo, Pixel colour)
{
    const uint32_t first = uint32_t(m_vertices.size());
    m_vertices.insert(m_vertices.end(), {{from, uvFrom, colour},
                                         {{from.x, to.y}, {uvFrom.x, uvTo.y}, colour},
                                         {to, uvTo, colour},
                                         {{to.x, from.y}, {uvTo.x, uvFrom.y}, colour}});
    m_indices.insert(m_indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

void Mesh::ReadTriangles(std::vector<Vertex>& vertices) const
{
    // An index past the last vertex yields a default vertex, so the list still holds one for each
    // index.
    vertices.clear();
    vertices.reserve(m_indices.size());
    for (const uint32_t index : m_indices)
        vertices.push_back(index < m_vertices.size() ? m_vertices[index] : Vertex());
}

void Mesh::WriteTriangles(std::vector<Vertex> vertices, std::vector<VertexExtra> extras)
{
    m_vertices = std::move(vertices);
    m_extras = std::move(extras);
    if (!m_extras.empty())
        m_extras.resize(m_vertices.size());
    // Vertices left over after the last full triangle get no index: 8 vertices give 6 indices.
    m_indices.resize(m_vertices.size() - m_vertices.size() % 3);
    for (uint32_t i = 0; i < m_indices.size(); ++i)
        m_indices[i] = i;
}

} // namespace engine
