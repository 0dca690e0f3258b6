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

constexpr float kNever = std::numeric_limits<float>::infinity();
constexpr uint32_t kLeafSize = 4;
constexpr float kMargin = 0.001f; // around boxes: a ray that runs along a side is inside

struct Triangle {
    glm::vec3 corner, toSecond, toThird;
};

Triangle TriangleAt(const ModelMesh& mesh, size_t number)
{
    const uint32_t* const corners = &mesh.Indices()[number * 3];
    const auto corner = [&](size_t i) -> const glm::vec3& { return mesh.Vertices()[corners[i]].position; };
    return {corner(0), corner(1) - corner(0), corner(2) - corner(0)};
}

// Only the side that goes clockwise can be hit.
float HitTriangle(const Triangle& triangle, const glm::vec3& from, const glm::vec3& way)
{
    const glm::vec3 across = glm::cross(way, triangle.toThird);
    const float facing = glm::dot(triangle.toSecond, across);
    if (facing < 1e-12f)
        return kNever;
    const glm::vec3 start = from - triangle.corner;
    const float u = glm::dot(start, across);
    if (u < 0 || u > facing)
        return kNever;
    const glm::vec3 up = glm::cross(start, triangle.toSecond);
    const float v = glm::dot(way, up);
    if (v < 0 || u + v > facing)
        return kNever;
    const float distance = glm::dot(triangle.toThird, up) / facing;
    return distance >= 0 ? distance : kNever;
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
        return enter <= leave ? enter : kNever;
    }
};

// For rays that go straight up or down, as to the ground below each walker: the triangles that lie in a cell, as seen
// from above.
struct ModelMesh::Columns {
    glm::vec2 from{0}, cellsInOne{0};
    glm::uvec2 size{0};
    std::vector<uint32_t> begins, triangles; // of each cell, and one more; none where triangles lie in too many

    uint32_t CellOf(const glm::vec2& point) const
    {
        const glm::vec2 cell = glm::min(glm::max(glm::vec2(0), (point - from) * cellsInOne), glm::vec2(size - 1u));
        return uint32_t(cell.x) + uint32_t(cell.y) * size.x;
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
        glm::vec3 lowest(kNever), highest(-kNever);
        for (uint32_t i = job.first; i < job.first + job.count; ++i)
            for (uint32_t c = 0; c < 3; ++c) {
                lowest = glm::min(lowest, corner(order[i], c));
                highest = glm::max(highest, corner(order[i], c));
            }
        lowest -= kMargin;
        highest += kMargin;
        if (job.count <= kLeafSize) {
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
    for (const uint32_t triangle : order)
        m_tree->triangles.push_back(TriangleAt(*this, triangle));
}

void ModelMesh::DivideIntoColumns() const
{
    constexpr uint32_t kMostCells = 8; // for each triangle, on average
    const auto flat = [](const glm::vec3& point) { return glm::vec2(point.x, point.z); };
    m_columns = std::make_unique<Columns>();
    Columns& columns = *m_columns;
    const uint32_t count = uint32_t(m_indices.size() / 3);
    columns.from = flat(m_lowest) - kMargin;
    const glm::vec2 size = flat(m_highest) + kMargin - columns.from;
    const float inOne = std::sqrt(float(count) / (size.x * size.y)); // as many cells as triangles
    columns.size = glm::uvec2(glm::min(glm::max(glm::vec2(1), size * inOne), 1000.f));
    columns.cellsInOne = glm::vec2(columns.size) / size;

    const auto forCells = [&](uint32_t triangle, auto visit) {
        const Triangle one = TriangleAt(*this, triangle);
        const glm::vec2 a = flat(one.corner), b = a + flat(one.toSecond), c = a + flat(one.toThird);
        const uint32_t first = columns.CellOf(glm::min(a, glm::min(b, c)) - kMargin);
        const uint32_t last = columns.CellOf(glm::max(a, glm::max(b, c)) + kMargin);
        const uint32_t wide = last % columns.size.x - first % columns.size.x;
        for (uint32_t row = first; row <= last; row += columns.size.x)
            for (uint32_t cell = row; cell <= row + wide; ++cell)
                visit(cell);
    };
    columns.begins.resize(size_t(columns.size.x) * columns.size.y + 1);
    size_t all = 0;
    for (uint32_t i = 0; i < count && all <= size_t(count) * kMostCells; ++i)
        forCells(i, [&](uint32_t cell) { ++columns.begins[cell], ++all; });
    if (all > size_t(count) * kMostCells) {
        columns.begins.clear();
        return;
    }
    std::partial_sum(columns.begins.begin(), columns.begins.end(), columns.begins.begin());
    columns.triangles.resize(all);
    for (uint32_t i = 0; i < count; ++i)
        forCells(i, [&](uint32_t cell) { columns.triangles[--columns.begins[cell]] = i; });
}

float ModelMesh::HitColumn(const glm::vec3& from, const glm::vec3& way) const
{
    const uint32_t cell = m_columns->CellOf({from.x, from.z});
    float nearest = kNever;
    for (uint32_t i = m_columns->begins[cell]; i < m_columns->begins[cell + 1]; ++i)
        nearest = std::min(nearest, HitTriangle(TriangleAt(*this, m_columns->triangles[i]), from, way));
    return nearest;
}

float ModelMesh::HitBoxes(const glm::vec3& from, const glm::vec3& way, float most) const
{
    if (!m_tree)
        Divide();
    glm::vec3 inverseWay;
    for (int axis = 0; axis < 3; ++axis) // finite: a ray may run along the side of a box
        inverseWay[axis] = 1 / (way[axis] == 0 ? 1e-30f : way[axis]);
    struct Waiting {
        uint32_t box;
        float enter;
    };
    std::array<Waiting, 64> waiting; // halving twice that often needs more triangles than there are numbers
    size_t count = 0;
    const auto wait = [&](uint32_t box, float enter) {
        if (enter != kNever)
            waiting[count++] = {box, enter};
    };
    const auto enter = [&](uint32_t box) { return Tree::Enter(m_tree->boxes[box], from, inverseWay, most); };
    float nearest = kNever;
    wait(0, enter(0));
    while (count) {
        const Waiting next = waiting[--count];
        if (next.enter > nearest)
            continue;
        const Tree::Box& box = m_tree->boxes[next.box];
        for (uint32_t i = box.first; i < box.first + box.count; ++i)
            nearest = std::min(nearest, HitTriangle(m_tree->triangles[i], from, way));
        if (box.count)
            continue;
        const float first = enter(box.first), second = enter(box.first + 1);
        const uint32_t nearer = first <= second ? 0 : 1; // comes off first
        wait(box.first + 1 - nearer, std::max(first, second));
        wait(box.first + nearer, std::min(first, second));
    }
    return nearest;
}

void ModelMesh::PrepareForRays() const
{
    if (m_indices.empty())
        return;
    if (!m_tree)
        Divide();
    if (!m_columns)
        DivideIntoColumns();
}

std::optional<float> ModelMesh::Hit(const glm::vec3& from, const glm::vec3& way, float most) const
{
    if (m_indices.empty())
        return std::nullopt;
    const bool isUpright = way.x == 0 && way.z == 0;
    if (isUpright && !m_columns)
        DivideIntoColumns();
    const bool hasColumns = isUpright && !m_columns->begins.empty();
    const float distance = hasColumns ? HitColumn(from, way) : HitBoxes(from, way, most);
    return distance <= most && distance != kNever ? std::optional(distance) : std::nullopt;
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
