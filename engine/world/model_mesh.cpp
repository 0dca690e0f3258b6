#include "engine/world/model_mesh.h"

#include "engine/gfx/surface.h"

#include <epoxy/gl.h>
#include <glm/geometric.hpp>

#include <algorithm>
#include <cstddef>
#include <limits>
#include <numeric>

namespace engine {
namespace {

constexpr float Never = std::numeric_limits<float>::infinity();
constexpr uint32_t LeafSize = 4;
constexpr float Margin = 0.001f; // around boxes: a ray that runs along a side is inside

struct Triangle {
    glm::vec3 corner, toSecond, toThird;
};

// Only the side that goes clockwise can be hit.
float HitTriangle(const Triangle& triangle, const glm::vec3& from, const glm::vec3& way)
{
    const glm::vec3 across = glm::cross(way, triangle.toThird);
    const float facing = glm::dot(triangle.toSecond, across);
    if (facing < 1e-12f)
        return Never;
    const glm::vec3 start = from - triangle.corner;
    const float u = glm::dot(start, across);
    if (u < 0 || u > facing)
        return Never;
    const glm::vec3 up = glm::cross(start, triangle.toSecond);
    const float v = glm::dot(way, up);
    if (v < 0 || u + v > facing)
        return Never;
    const float distance = glm::dot(triangle.toThird, up) / facing;
    return distance >= 0 ? distance : Never;
}

} // namespace

// Boxes within boxes. A box's two halves stand one after the other.
struct ModelMesh::Tree {
    struct Box {
        glm::vec3 lowest;
        uint32_t first; // of its triangles, or of its halves when count is 0
        glm::vec3 highest;
        uint32_t count;
    };
    std::vector<Box> boxes;
    std::vector<Triangle> triangles;

    static float Enter(const Box& box, const glm::vec3& from, const glm::vec3& inverseWay, float most)
    {
        const glm::vec3 a = (box.lowest - from) * inverseWay, b = (box.highest - from) * inverseWay;
        const glm::vec3 near3 = glm::min(a, b), far3 = glm::max(a, b);
        const float enter = std::max({near3.x, near3.y, near3.z, 0.f});
        const float leave = std::min({far3.x, far3.y, far3.z, most});
        return enter <= leave ? enter : Never;
    }
};

ModelMesh::ModelMesh(std::vector<ModelVertex> vertices, std::vector<uint32_t> indices, std::vector<Part> parts)
    : m_vertices(std::move(vertices)), m_indices(std::move(indices)), m_parts(std::move(parts))
{
    if (m_parts.empty())
        m_parts.push_back({0, uint32_t(m_indices.size())});
    if (m_vertices.empty())
        return;
    m_lowest = m_highest = m_vertices[0].position;
    for (const ModelVertex& vertex : m_vertices) {
        m_lowest = glm::min(m_lowest, vertex.position);
        m_highest = glm::max(m_highest, vertex.position);
    }
    m_around = {(m_lowest + m_highest) / 2.f, glm::distance(m_lowest, m_highest) / 2};
}

ModelMesh::~ModelMesh()
{
    if (m_array && Surface::Current() && Surface::Serial() == m_surface) {
        glDeleteVertexArrays(1, &m_array);
        glDeleteBuffers(2, m_buffers);
    }
}

const std::shared_ptr<ModelMesh>& ModelMesh::Plane()
{
    static const std::shared_ptr<ModelMesh> plane = [] {
        std::vector<ModelVertex> corners(4);
        for (size_t i = 0; i < 4; ++i) {
            corners[i].uv = {i / 2, (i + 1) / 2 % 2};
            corners[i].position = {corners[i].uv.x * 10 - 5, 0, corners[i].uv.y * 10 - 5};
        }
        return std::make_shared<ModelMesh>(std::move(corners), std::vector<uint32_t>{0, 1, 2, 2, 3, 0});
    }();
    return plane;
}

void ModelMesh::Divide() const
{
    m_tree = std::make_unique<Tree>();
    const uint32_t count = uint32_t(m_indices.size() / 3);
    std::vector<uint32_t> order(count);
    std::iota(order.begin(), order.end(), 0u);
    std::vector<glm::vec3> middles(count);
    const auto corner = [this](uint32_t triangle, uint32_t i) -> const glm::vec3& {
        return m_vertices[m_indices[triangle * 3 + i]].position;
    };
    for (uint32_t i = 0; i < count; ++i)
        middles[i] = (corner(i, 0) + corner(i, 1) + corner(i, 2)) / 3.f;

    struct Job {
        size_t box;
        uint32_t first, count;
    };
    std::vector<Job> jobs{{0, 0, count}};
    m_tree->boxes.emplace_back();
    while (!jobs.empty()) {
        const Job job = jobs.back();
        jobs.pop_back();
        glm::vec3 lowest(Never), highest(-Never);
        for (uint32_t i = job.first; i < job.first + job.count; ++i)
            for (uint32_t c = 0; c < 3; ++c) {
                lowest = glm::min(lowest, corner(order[i], c));
                highest = glm::max(highest, corner(order[i], c));
            }
        lowest -= Margin;
        highest += Margin;
        if (job.count <= LeafSize) {
            m_tree->boxes[job.box] = {lowest, job.first, highest, job.count};
            continue;
        }
        const glm::vec3 size = highest - lowest;
        const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
        const uint32_t half = job.count / 2;
        const auto begin = order.begin() + job.first;
        std::nth_element(begin, begin + half, begin + job.count,
                         [&](uint32_t a, uint32_t b) { return middles[a][axis] < middles[b][axis]; });
        const uint32_t below = uint32_t(m_tree->boxes.size());
        m_tree->boxes[job.box] = {lowest, below, highest, 0};
        m_tree->boxes.resize(below + 2);
        jobs.push_back({below, job.first, half});
        jobs.push_back({below + 1, job.first + half, job.count - half});
    }
    for (const uint32_t triangle : order) {
        const glm::vec3& first = corner(triangle, 0);
        m_tree->triangles.push_back({first, corner(triangle, 1) - first, corner(triangle, 2) - first});
    }
}

std::optional<float> ModelMesh::Hit(const glm::vec3& from, const glm::vec3& way, float most) const
{
    if (m_indices.empty())
        return std::nullopt;
    if (!m_tree)
        Divide();
    glm::vec3 inverseWay;
    for (int axis = 0; axis < 3; ++axis) // finite: a ray may run along the side of a box
        inverseWay[axis] = 1 / (way[axis] == 0 ? 1e-30f : way[axis]);
    float nearest = Never;
    std::array<uint32_t, 64> waiting; // halving twice that often needs more triangles than there are numbers
    size_t count = 0;
    waiting[count++] = 0;
    while (count) {
        const Tree::Box& box = m_tree->boxes[waiting[--count]];
        if (Tree::Enter(box, from, inverseWay, std::min(nearest, most)) == Never)
            continue;
        for (uint32_t i = box.first; i < box.first + box.count; ++i)
            nearest = std::min(nearest, HitTriangle(m_tree->triangles[i], from, way));
        if (box.count)
            continue;
        const float first = Tree::Enter(m_tree->boxes[box.first], from, inverseWay, most);
        const float second = Tree::Enter(m_tree->boxes[box.first + 1], from, inverseWay, most);
        const uint32_t nearer = first <= second ? 0 : 1;
        if (std::max(first, second) != Never)
            waiting[count++] = box.first + 1 - nearer;
        if (std::min(first, second) != Never)
            waiting[count++] = box.first + nearer;
    }
    if (nearest > most || nearest == Never)
        return std::nullopt;
    return nearest;
}

void ModelMesh::Bind()
{
    if (m_array && m_surface == Surface::Serial()) {
        glBindVertexArray(m_array);
        return;
    }
    m_surface = Surface::Serial();
    glGenVertexArrays(1, &m_array);
    glGenBuffers(2, m_buffers);
    glBindVertexArray(m_array);
    glBindBuffer(GL_ARRAY_BUFFER, m_buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(m_vertices.size() * sizeof(ModelVertex)), m_vertices.data(),
                 GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(m_indices.size() * sizeof(uint32_t)), m_indices.data(),
                 GL_STATIC_DRAW);
    const auto add = [](GLuint place, GLint count, GLenum type, bool isPart, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, type, isPart, sizeof(ModelVertex), reinterpret_cast<const void*>(offset));
    };
    add(0, 3, GL_FLOAT, false, offsetof(ModelVertex, position));
    add(1, 3, GL_FLOAT, false, offsetof(ModelVertex, normal));
    add(2, 2, GL_FLOAT, false, offsetof(ModelVertex, uv));
    add(3, 2, GL_FLOAT, false, offsetof(ModelVertex, lightUv));
    add(4, 4, GL_UNSIGNED_BYTE, true, offsetof(ModelVertex, colour));
    add(5, 4, GL_UNSIGNED_BYTE, false, offsetof(ModelVertex, bones));
    add(6, 4, GL_UNSIGNED_BYTE, true, offsetof(ModelVertex, weights));
}

} // namespace engine
