#include "engine/world/sprites.h"

#include "engine/gfx/mesh.h"
#include "engine/gfx/surface.h"
#include "engine/world/particles.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

namespace engine {
namespace {

struct State {
    std::vector<ModelVertex> sprites; // of one material
    std::vector<const ParticleSystem*> systems;
    uint32_t surface = 0;
    GLuint array = 0, buffer = 0;
};

State& The()
{
    static auto* state = new State;
    return *state;
}

void Prepare()
{
    State& state = The();
    if (std::exchange(state.surface, Surface::Serial()) == Surface::Serial())
        return;
    glGenVertexArrays(1, &state.array);
    glGenBuffers(1, &state.buffer);
    glBindVertexArray(state.array);
    glBindBuffer(GL_ARRAY_BUFFER, state.buffer);
    const auto add = [](GLuint place, GLint count, GLenum type, bool isPart, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, type, isPart, sizeof(ModelVertex), reinterpret_cast<const void*>(offset));
    };
    add(0, 3, GL_FLOAT, false, offsetof(ModelVertex, position));
    add(2, 2, GL_FLOAT, false, offsetof(ModelVertex, uv));
    add(4, 4, GL_UNSIGNED_BYTE, true, offsetof(ModelVertex, colour));
}

void AddSprite(std::vector<ModelVertex>& sprites, const glm::vec3& at, const glm::vec3& right, const glm::vec3& up,
               Pixel colour)
{
    constexpr glm::vec2 kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 1}, {1, 0}, {0, 0}};
    for (const glm::vec2& corner : kCorners) {
        ModelVertex& vertex = sprites.emplace_back();
        vertex.position = at + right * (corner.x * 2 - 1) + up * (corner.y * 2 - 1);
        vertex.uv = corner;
        vertex.colour = colour;
    }
}

void Flush(Pencil& pencil, const std::shared_ptr<Material>& material)
{
    static const std::shared_ptr<Material> soft = Material::Create("World/Soft");
    State& state = The();
    if (state.sprites.empty())
        return;
    pencil.Take(material ? *material : *soft);
    pencil.SetState({0, 3100, 0, 4, 0, false, false, 1});
    glBindVertexArray(state.array);
    glBindBuffer(GL_ARRAY_BUFFER, state.buffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(state.sprites.size() * sizeof(ModelVertex)), state.sprites.data(),
                 GL_STREAM_DRAW);
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(state.sprites.size()));
    state.sprites.clear();
}

struct Sides {
    glm::vec3 right, up; // half of the width and of the height
};

Sides SidesOf(const ParticleSystem& system, const ParticleSystem::Particle& one, const Sides& camera,
              const glm::vec3& eye)
{
    using enum ParticleSystem::Facing;
    const glm::mat4& place = system.Owner().Place().ToWorld();
    if (system.facing == Way) {
        const glm::vec3 way = one.velocity, across = glm::cross(way, eye - one.position);
        if (glm::dot(across, across) < 1e-8f)
            return camera;
        return {glm::normalize(across), glm::normalize(way) * system.stretch};
    }
    Sides sides = camera;
    if (system.facing == Ground)
        sides = {{1, 0, 0}, {0, 0, 1}};
    else if (system.facing == Object)
        sides = {glm::normalize(glm::vec3(place[0])), glm::normalize(glm::vec3(place[1]))};
    const float turn = glm::radians(system.angle + system.spin * one.age);
    if (turn == 0)
        return sides;
    const float c = std::cos(turn), s = std::sin(turn);
    return {sides.right * c + sides.up * s, sides.up * c - sides.right * s};
}

// Its edges lie at the points, where the parts before and behind meet.
template <class Point>
void AddBand(std::vector<ModelVertex>& sprites, size_t count, const glm::vec3& eye, Point pointAt)
{
    struct Edge {
        glm::vec3 left, right;
        Pixel colour;
    } last{};
    for (size_t i = 0; i < count; ++i) {
        const auto [at, width, colour] = pointAt(i);
        const glm::vec3 way = std::get<0>(pointAt(std::min(i + 1, count - 1))) - std::get<0>(pointAt(i ? i - 1 : 0));
        const glm::vec3 across = glm::cross(way, eye - at);
        const glm::vec3 side = glm::dot(across, across) > 0 ? glm::normalize(across) * width / 2.f : glm::vec3(0);
        const Edge edge{at - side, at + side, ToPixel(colour)};
        if (i > 0)
            for (const auto& [place, u, pixel] : {std::tuple{last.left, 0.f, last.colour},
                                                  {edge.left, 0.f, edge.colour},
                                                  {edge.right, 1.f, edge.colour},
                                                  {edge.right, 1.f, edge.colour},
                                                  {last.right, 1.f, last.colour},
                                                  {last.left, 0.f, last.colour}}) {
                ModelVertex& vertex = sprites.emplace_back();
                vertex.position = place;
                vertex.uv = {u, 0.5f};
                vertex.colour = pixel;
            }
        last = edge;
    }
}

// Of those that fly now, wherever the object has gone meanwhile.
Sphere Around(const ParticleSystem& system, const glm::mat4& place, float scale)
{
    glm::vec3 lowest(system.Particles()[0].position), highest = lowest;
    for (const ParticleSystem::Particle& one : system.Particles()) {
        lowest = glm::min(lowest, one.position);
        highest = glm::max(highest, one.position);
    }
    const glm::vec3 middle = (lowest + highest) / 2.f;
    const float reach = glm::distance(lowest, highest) / 2,
                size = system.size * std::max(1.f, system.endSize) * std::max(1.f, system.stretch) * scale;
    if (system.inWorld)
        return {middle, reach + size};
    return {glm::vec3(place * glm::vec4(middle, 1)), reach * scale + size};
}

glm::vec4 ColourOf(const Gradient& gradient, float part)
{
    const Color colour = gradient.Evaluate(part);
    return {colour.r, colour.g, colour.b, colour.a};
}

void DrawParticles(Pencil& pencil, const Camera& camera, const Frustum& frustum, const glm::vec3& eye)
{
    const glm::quat turn = camera.Owner().Place().WorldRotation();
    const Sides screen{turn * glm::vec3(1, 0, 0), turn * glm::vec3(0, 1, 0)};
    static const Gradient white;
    std::vector<ModelVertex>& sprites = The().sprites;
    std::vector<const ParticleSystem*>& systems = The().systems;
    systems.clear();
    for (const ParticleSystem* system : ParticleSystem::All()) {
        if (!camera.Sees(system->Owner()) || system->Particles().empty())
            continue;
        const glm::mat4& place = system->Owner().Place().ToWorld();
        if (frustum.Sees(Around(*system, place, glm::length(glm::vec3(place[1])))))
            systems.push_back(system);
    }
    // They shine, so it doesn't matter which come first.
    std::ranges::sort(systems, {},
                      [](const ParticleSystem* system) { return std::pair(system->material.get(), system); });
    std::shared_ptr<Material> before;
    for (const ParticleSystem* system : systems) {
        const glm::mat4& place = system->Owner().Place().ToWorld();
        const float scale = glm::length(glm::vec3(place[1]));
        const Gradient& colour = system->colour ? *system->colour : white;
        if (before != system->material)
            Flush(pencil, std::exchange(before, system->material));
        for (const ParticleSystem::Particle& one : system->Particles()) {
            const float part = one.age / one.lifetime;
            const float size = system->size * scale * glm::mix(1.f, system->endSize, part) / 2;
            const Sides sides = SidesOf(*system, one, screen, eye);
            AddSprite(sprites, system->inWorld ? one.position : glm::vec3(place * glm::vec4(one.position, 1)),
                      sides.right * size, sides.up * size, ToPixel(ColourOf(colour, part)));
        }
    }
    Flush(pencil, before);
}

void DrawLines(Pencil& pencil, const Camera& camera, const glm::vec3& eye)
{
    for (const LineRenderer* line : LineRenderer::All()) {
        if (!camera.Sees(line->Owner()))
            continue;
        const glm::mat4& place = line->Owner().Place().ToWorld();
        AddBand(The().sprites, line->points.size(), eye, [&](size_t i) {
            return std::tuple(glm::vec3(place * glm::vec4(line->points[i], 1)), line->width, line->colour);
        });
        Flush(pencil, line->material);
    }
}

void DrawTrails(Pencil& pencil, const Camera& camera, const glm::vec3& eye)
{
    for (const TrailRenderer* trail : TrailRenderer::All()) {
        if (!camera.Sees(trail->Owner()))
            continue;
        AddBand(The().sprites, trail->Points().size(), eye, [&](size_t i) {
            const TrailRenderer::Point& point = trail->Points()[i];
            const float part = point.age / trail->time, grown = std::min(float(i) / 8, 1.f); // it begins softly
            return std::tuple(point.position, trail->width * (1 - part * 0.8f),
                              ColourOf(trail->colour, part) * glm::vec4(1, 1, 1, grown));
        });
        Flush(pencil, trail->material);
    }
}

} // namespace

void DrawSprites(Pencil& pencil, const Camera& camera, const Frustum& frustum)
{
    Prepare();
    const glm::vec3 eye = camera.Owner().Place().WorldPosition();
    DrawParticles(pencil, camera, frustum, eye);
    DrawLines(pencil, camera, eye);
    DrawTrails(pencil, camera, eye);
}

} // namespace engine
