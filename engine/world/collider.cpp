#include "engine/world/collider.h"

#include "common/json.h"
#include "engine/core/scene_file.h"
#include "engine/world/model_renderer.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float kNever = std::numeric_limits<float>::infinity();

struct LiveCollider {
    Collider* collider;
    const GameObject* owner; // each ray asks all of them for their layers
};

std::vector<LiveCollider>& Live()
{
    static auto* all = new std::vector<LiveCollider>;
    return *all;
}

float HitBox(const glm::vec3& lowest, const glm::vec3& highest, const glm::vec3& from, const glm::vec3& way)
{
    float enter = 0, leave = kNever;
    for (int axis = 0; axis < 3; ++axis) {
        if (way[axis] == 0) {
            if (from[axis] < lowest[axis] || from[axis] > highest[axis])
                return kNever;
            continue;
        }
        const float a = (lowest[axis] - from[axis]) / way[axis], b = (highest[axis] - from[axis]) / way[axis];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    return enter <= leave ? enter : kNever;
}

float HitBall(const glm::vec3& middle, float radius, const glm::vec3& from, const glm::vec3& way)
{
    const glm::vec3 start = from - middle;
    const float a = glm::dot(way, way), b = glm::dot(start, way), c = glm::dot(start, start) - radius * radius;
    const float inside = b * b - a * c;
    if (inside < 0)
        return kNever;
    const float distance = (-b - std::sqrt(inside)) / a;
    return distance >= 0 ? distance : c <= 0 ? 0 : kNever;
}

float HitCapsule(float radius, float height, const glm::vec3& from, const glm::vec3& way)
{
    const float half = std::max(0.f, height / 2 - radius);
    float nearest = std::min(HitBall({0, half, 0}, radius, from, way), HitBall({0, -half, 0}, radius, from, way));
    const float a = way.x * way.x + way.z * way.z, b = from.x * way.x + from.z * way.z,
                c = from.x * from.x + from.z * from.z - radius * radius;
    if (const float inside = b * b - a * c; a > 0 && inside >= 0) {
        const float distance = std::max(0.f, (-b - std::sqrt(inside)) / a);
        const glm::vec3 point = from + way * distance;
        if (std::abs(point.y) <= half && point.x * point.x + point.z * point.z <= radius * radius * 1.0001f)
            nearest = std::min(nearest, distance);
    }
    return nearest;
}

} // namespace

ENGINE_COMPONENT(Collider)

const ModelMesh* Collider::Surface() const
{
    if (mesh)
        return mesh.get();
    const ModelRenderer* renderer = Owner().Get<ModelRenderer>();
    return renderer ? renderer->Mesh().get() : nullptr;
}

std::optional<float> Collider::Hit(const glm::vec3& from, const glm::vec3& way, float most) const
{
    // In its own space the way keeps its meaning: distances stay lengths of the given one.
    const glm::mat4 inverse = glm::inverse(Owner().Place().ToWorld());
    const glm::vec3 ownFrom = glm::vec3(inverse * glm::vec4(from, 1));
    const glm::vec3 ownWay = glm::vec3(inverse * glm::vec4(way, 0));
    float distance = kNever;
    if (shape == Shape::Box) {
        distance = HitBox(middle - size / 2.f, middle + size / 2.f, ownFrom, ownWay);
    } else if (shape == Shape::Capsule) {
        distance = HitCapsule(radius, height, ownFrom - middle, ownWay);
    } else if (const ModelMesh* surface = Surface()) {
        return surface->Hit(ownFrom, ownWay, most);
    }
    if (!(distance <= most) || distance == kNever)
        return std::nullopt;
    return distance;
}

void Collider::Bounds(glm::vec3& lowest, glm::vec3& highest) const
{
    glm::vec3 half = shape == Shape::Box ? size / 2.f : glm::vec3(radius, std::max(height / 2, radius), radius);
    glm::vec3 at = middle;
    if (shape == Shape::Mesh) {
        const ModelMesh* surface = Surface();
        half = surface ? (surface->Highest() - surface->Lowest()) / 2.f : glm::vec3(0);
        at = surface ? (surface->Highest() + surface->Lowest()) / 2.f : glm::vec3(0);
    }
    const glm::mat4& place = Owner().Place().ToWorld();
    const glm::vec3 centre = glm::vec3(place * glm::vec4(at, 1));
    const glm::vec3 reach = glm::abs(glm::vec3(place[0])) * half.x + glm::abs(glm::vec3(place[1])) * half.y +
                            glm::abs(glm::vec3(place[2])) * half.z;
    lowest = centre - reach;
    highest = centre + reach;
}

bool Collider::BoundsContain(const glm::vec3& point) const
{
    glm::vec3 lowest, highest;
    Bounds(lowest, highest);
    return glm::all(glm::greaterThanEqual(point, lowest)) && glm::all(glm::lessThanEqual(point, highest));
}

void Collider::OnEnable()
{
    Live().push_back({this, &Owner()});
}

void Collider::OnDisable()
{
    std::erase_if(Live(), [this](const LiveCollider& one) { return one.collider == this; });
}

bool Collider::SetField(std::string_view name, const nlohmann::json& value)
{
    const auto read = [&](glm::vec3& into) {
        for (int i = 0; i < 3; ++i)
            into[i] = value.at(size_t(i)).get<float>();
    };
    if (name == "shape") {
        const std::string what = value.get<std::string>();
        shape = what == "mesh" ? Shape::Mesh : what == "capsule" ? Shape::Capsule : Shape::Box;
    } else if (name == "middle") {
        read(middle);
    } else if (name == "size") {
        read(size);
    } else if (name == "radius") {
        radius = value.get<float>();
    } else if (name == "height") {
        height = value.get<float>();
    } else {
        return false;
    }
    return true;
}

void Rays::CastAll(const glm::vec3& from, const glm::vec3& way, float most, uint32_t layers, std::vector<Hit>& hits)
{
    hits.clear();
    for (const auto& [collider, owner] : Live()) {
        if (!(layers >> (owner->layer & 31) & 1))
            continue;
        glm::vec3 lowest, highest;
        collider->Bounds(lowest, highest);
        if (HitBox(lowest, highest, from, way) > most)
            continue;
        if (const std::optional<float> distance = collider->Hit(from, way, most))
            hits.push_back({collider, from + way * *distance, *distance});
    }
    std::ranges::sort(hits, {}, &Hit::distance);
}

std::optional<Rays::Hit> Rays::Cast(const glm::vec3& from, const glm::vec3& way, float most, uint32_t layers)
{
    static std::vector<Hit> hits;
    CastAll(from, way, most, layers, hits);
    return hits.empty() ? std::nullopt : std::optional(hits[0]);
}

} // namespace engine
