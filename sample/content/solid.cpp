#include "sample/content/solid.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <cmath>

namespace sample {

using engine::ModelVertex;
using glm::vec3;

vec3 Solid::ColourOf(const ModelVertex& vertex)
{
    return vec3(vertex.colour.r, vertex.colour.g, vertex.colour.b) / 255.f;
}

void Solid::SetColour(ModelVertex& vertex, vec3 colour)
{
    const vec3 bytes = glm::clamp(colour, 0.f, 1.f) * 255.f + 0.5f;
    vertex.colour = {uint8_t(bytes.r), uint8_t(bytes.g), uint8_t(bytes.b), vertex.colour.a};
}

uint32_t Solid::AddVertex(vec3 position, vec3 colour)
{
    ModelVertex& vertex = vertices.emplace_back();
    vertex.position = position;
    SetColour(vertex, colour);
    return uint32_t(vertices.size() - 1);
}

void Solid::AddTriangle(uint32_t a, uint32_t b, uint32_t c)
{
    indices.insert(indices.end(), {a, b, c});
}

void Solid::Smooth(size_t first, size_t firstIndex)
{
    for (size_t i = first; i < vertices.size(); ++i)
        vertices[i].normal = vec3(0);
    for (size_t i = firstIndex; i < indices.size(); i += 3) {
        ModelVertex &a = vertices[indices[i]], &b = vertices[indices[i + 1]], &c = vertices[indices[i + 2]];
        const vec3 normal = glm::cross(b.position - a.position, c.position - a.position);
        a.normal += normal, b.normal += normal, c.normal += normal;
    }
    for (size_t i = first; i < vertices.size(); ++i) {
        const float length = glm::length(vertices[i].normal);
        vertices[i].normal = length > 0 ? vertices[i].normal / length : vec3(0, 1, 0);
    }
}

void Solid::Tube(const std::vector<Ring>& rings, int sides)
{
    const size_t first = vertices.size(), firstIndex = indices.size();
    const uint32_t count = uint32_t(sides);
    const float start = sides == 4 ? 0.25f * 3.14159265f : 0;
    // Square posts keep their width: their corners lie farther out.
    const float reach = sides == 4 ? 1.41421356f : 1;
    vec3 ways[2];
    for (size_t i = 0; i < rings.size(); ++i) {
        const vec3 way = glm::normalize(rings[std::min(i + 1, rings.size() - 1)].middle - rings[i ? i - 1 : 0].middle);
        ways[i ? 1 : 0] = way;
        const vec3 side = glm::normalize(glm::cross(way, std::abs(way.z) < 0.9f ? vec3(0, 0, 1) : vec3(0, 1, 0)));
        const vec3 across = glm::cross(side, way);
        for (uint32_t k = 0; k < count; ++k) {
            const float turn = start + 6.2831853f * float(k) / float(count);
            AddVertex(rings[i].middle +
                          (side * std::cos(turn) * rings[i].size.x + across * std::sin(turn) * rings[i].size.y) * reach,
                      rings[i].colour);
        }
    }
    const auto at = [&](size_t ring, uint32_t k) { return uint32_t(first + ring * count + k % count); };
    for (size_t i = 0; i + 1 < rings.size(); ++i)
        for (uint32_t k = 0; k < count; ++k) {
            AddTriangle(at(i, k), at(i + 1, k), at(i, k + 1));
            AddTriangle(at(i + 1, k), at(i + 1, k + 1), at(i, k + 1));
        }
    Smooth(first, firstIndex);

    for (const size_t end : {size_t(0), rings.size() - 1}) {
        const uint32_t middle = AddVertex(rings[end].middle, rings[end].colour);
        const vec3 normal = end ? ways[1] : -ways[0];
        vertices[middle].normal = normal;
        for (uint32_t k = 0; k < count; ++k) {
            vertices.push_back(vertices[at(end, k)]);
            vertices.back().normal = normal;
        }
        for (uint32_t k = 0; k < count; ++k) {
            const uint32_t one = middle + 1 + k, next = middle + 1 + (k + 1) % count;
            AddTriangle(middle, end ? next : one, end ? one : next);
        }
    }
}

void Solid::Ball(vec3 middle, vec3 size, vec3 colour, int sides)
{
    const size_t first = vertices.size(), firstIndex = indices.size();
    const uint32_t around = uint32_t(sides), levels = std::max(3u, around / 2 + 1);
    const uint32_t bottom = AddVertex(middle - vec3(0, size.y, 0), colour);
    for (uint32_t i = 1; i < levels; ++i)
        for (uint32_t k = 0; k < around; ++k) {
            const float up = 3.14159265f * float(i) / float(levels), turn = 6.2831853f * float(k) / float(around);
            AddVertex(middle + size * vec3(std::sin(up) * std::cos(turn), -std::cos(up), std::sin(up) * std::sin(turn)),
                      colour);
        }
    const uint32_t top = AddVertex(middle + vec3(0, size.y, 0), colour);
    const auto at = [&](uint32_t level, uint32_t k) { return bottom + 1 + (level - 1) * around + k % around; };
    for (uint32_t k = 0; k < around; ++k) {
        AddTriangle(bottom, at(1, k), at(1, k + 1));
        AddTriangle(top, at(levels - 1, k + 1), at(levels - 1, k));
        for (uint32_t i = 1; i + 1 < levels; ++i) {
            AddTriangle(at(i, k), at(i + 1, k), at(i, k + 1));
            AddTriangle(at(i + 1, k), at(i + 1, k + 1), at(i, k + 1));
        }
    }
    Smooth(first, firstIndex);
}

void Solid::Block(vec3 middle, vec3 size, vec3 colour, glm::vec2 top)
{
    const vec3 half = size / 2.f;
    const auto corner = [&](int x, int y, int z) {
        const vec3 out = half * vec3(x, y, z);
        return middle + (y > 0 ? out * vec3(top.x, 1, top.y) : out);
    };
    const auto face = [&](vec3 a, vec3 b, vec3 c, vec3 d) {
        const uint32_t first = AddVertex(a, colour);
        AddVertex(b, colour), AddVertex(c, colour), AddVertex(d, colour);
        const size_t firstIndex = indices.size();
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first, first + 2, first + 3);
        Smooth(first, firstIndex);
    };
    face(corner(-1, 1, -1), corner(-1, 1, 1), corner(1, 1, 1), corner(1, 1, -1));
    face(corner(-1, -1, -1), corner(1, -1, -1), corner(1, -1, 1), corner(-1, -1, 1));
    face(corner(-1, -1, -1), corner(-1, 1, -1), corner(1, 1, -1), corner(1, -1, -1));
    face(corner(1, -1, 1), corner(1, 1, 1), corner(-1, 1, 1), corner(-1, -1, 1));
    face(corner(-1, -1, 1), corner(-1, 1, 1), corner(-1, 1, -1), corner(-1, -1, -1));
    face(corner(1, -1, -1), corner(1, 1, -1), corner(1, 1, 1), corner(1, -1, 1));
}

void Solid::Leaf(const std::vector<vec3>& edge, vec3 colour, vec3 tip)
{
    for (const bool back : {false, true}) {
        const size_t first = vertices.size(), firstIndex = indices.size();
        for (size_t i = 0; i < edge.size(); ++i)
            AddVertex(edge[i], i == 0 ? colour : tip);
        for (uint32_t i = 1; i + 1 < uint32_t(edge.size()); ++i)
            AddTriangle(uint32_t(first), uint32_t(first) + (back ? i + 1 : i), uint32_t(first) + (back ? i : i + 1));
        Smooth(first, firstIndex);
    }
}

void Solid::Add(const Solid& other, const glm::mat4& place)
{
    const uint32_t first = uint32_t(vertices.size());
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
    for (ModelVertex vertex : other.vertices) {
        vertex.position = vec3(place * glm::vec4(vertex.position, 1));
        vertex.normal = glm::normalize(turn * vertex.normal);
        vertices.push_back(vertex);
    }
    for (const uint32_t index : other.indices)
        indices.push_back(first + index);
}

glm::mat4 At(vec3 position, float turn, vec3 scale)
{
    return glm::scale(glm::rotate(glm::translate(glm::mat4(1), position), glm::radians(turn), vec3(0, 1, 0)), scale);
}

} // namespace sample
