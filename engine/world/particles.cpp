#include "engine/world/particles.h"

#include "common/json.h"
#include "engine/core/clock.h"
#include "engine/core/game_object.h"
#include "engine/core/scene_file.h"
#include "engine/gfx/surface.h"
#include "engine/world/world_painter.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

std::vector<ParticleSystem*>& Systems()
{
    static auto* all = new std::vector<ParticleSystem*>;
    return *all;
}

std::vector<LineRenderer*>& Lines()
{
    static auto* all = new std::vector<LineRenderer*>;
    return *all;
}

std::vector<TrailRenderer*>& Trails()
{
    static auto* all = new std::vector<TrailRenderer*>;
    return *all;
}

// One material for all who look the same: they are drawn together then.
const std::shared_ptr<Material>& LookOf(const std::string& shader)
{
    static std::map<std::string, std::shared_ptr<Material>> all;
    std::shared_ptr<Material>& look = all[shader];
    if (!look)
        look = Material::Create(shader);
    return look;
}

// A list of [time, r, g, b, a].
Gradient ReadGradient(const nlohmann::json& value)
{
    Gradient colour;
    colour.colorKeys.reserve(value.size());
    colour.alphaKeys.reserve(value.size());
    for (const nlohmann::json& key : value) {
        const auto at = [&](size_t i) { return key.at(i).get<float>(); };
        colour.colorKeys.push_back({{at(1), at(2), at(3), 1}, at(0)});
        colour.alphaKeys.push_back({at(4), at(0)});
    }
    return colour;
}

} // namespace

ENGINE_COMPONENT(ParticleSystem)
ENGINE_COMPONENT(LineRenderer)
ENGINE_COMPONENT(TrailRenderer)

const std::vector<ParticleSystem*>& ParticleSystem::All()
{
    return Systems();
}

void ParticleSystem::OnEnable()
{
    Systems().push_back(this);
    m_part = WorldPainter::Part();
    if (playsByItself)
        Play();
    // As many as there will be at once.
    m_particles.reserve(
        std::min(size_t(std::max(most, 0)), size_t(std::max(0.f, float(burst) * 2 + rate * lifetime)) + 1));
}

void ParticleSystem::OnDisable()
{
    std::erase(Systems(), this);
    m_part.reset();
    Clear();
    Surface::Changed();
}

void ParticleSystem::Play()
{
    m_isPlaying = true;
    m_time = -delay;
    m_due = 0;
}

void ParticleSystem::StopEmitting()
{
    m_isPlaying = false;
}

void ParticleSystem::Clear()
{
    m_isPlaying = false;
    m_particles.clear();
}

void ParticleSystem::ReplayAll(GameObject& object)
{
    static std::vector<ParticleSystem*> systems; // each effect asks
    systems.clear();
    object.GetAll(systems);
    for (ParticleSystem* system : systems) {
        system->Clear();
        system->Play();
    }
}

void ParticleSystem::Emit(int count)
{
    const glm::mat4 place = inWorld ? Owner().Place().ToWorld() : glm::mat4(1);
    for (; count > 0 && int(m_particles.size()) < most; --count) {
        const float turn = Random::Float(0.f, 6.2832f),
                    lean = glm::radians(spread) * std::sqrt(Random::Float(0.f, 1.f));
        const glm::vec3 way(std::sin(lean) * std::cos(turn), std::cos(lean), std::sin(lean) * std::sin(turn));
        const glm::vec3 from = glm::vec3(Random::Float(-1.f, 1.f), Random::Float(-1.f, 1.f), Random::Float(-1.f, 1.f)) *
                               (room == glm::vec3(0) ? glm::vec3(radius * 0.7f) : room);
        Particle& one = m_particles.emplace_back();
        one.position = glm::vec3(place * glm::vec4(from, 1));
        one.velocity = glm::vec3(place * glm::vec4(way * speed, 0));
        one.lifetime = std::max(0.01f, lifetime * Random::Float(shortest, 1.f));
        one.turn = turn;
    }
}

void ParticleSystem::OnFrame()
{
    const float seconds = float(Clock::GameFrameTime()) * playbackSpeed;
    if (m_isPlaying) {
        const float before = m_time;
        m_time += seconds;
        if (before <= 0 && m_time > 0)
            Emit(burst);
        if (m_time > 0) {
            m_due += rate * seconds;
            Emit(int(m_due));
            m_due -= std::floor(m_due);
        }
        if (m_time >= duration) {
            m_isPlaying = loop;
            m_time = std::fmod(m_time, std::max(duration, 0.01f));
            if (loop)
                Emit(burst);
        }
    }
    for (size_t i = 0; i < m_particles.size();) {
        Particle& one = m_particles[i];
        one.age += seconds;
        if (one.age >= one.lifetime) {
            one = m_particles.back();
            m_particles.pop_back();
            continue;
        }
        one.velocity.y -= gravity * seconds;
        one.position += one.velocity * seconds;
        ++i;
    }
}

bool ParticleSystem::SetField(std::string_view name, const nlohmann::json& value)
{
    const std::pair<std::string_view, float ParticleSystem::*> numbers[] = {
        {"delay", &ParticleSystem::delay},     {"duration", &ParticleSystem::duration},
        {"rate", &ParticleSystem::rate},       {"lifetime", &ParticleSystem::lifetime},
        {"speed", &ParticleSystem::speed},     {"spread", &ParticleSystem::spread},
        {"radius", &ParticleSystem::radius},   {"gravity", &ParticleSystem::gravity},
        {"size", &ParticleSystem::size},       {"endSize", &ParticleSystem::endSize},
        {"angle", &ParticleSystem::angle},     {"spin", &ParticleSystem::spin},
        {"stretch", &ParticleSystem::stretch}, {"playbackSpeed", &ParticleSystem::playbackSpeed}};
    const std::pair<std::string_view, bool ParticleSystem::*> switches[] = {
        {"loop", &ParticleSystem::loop},
        {"playsByItself", &ParticleSystem::playsByItself},
        {"inWorld", &ParticleSystem::inWorld}};
    for (const auto& [known, field] : numbers)
        if (name == known) {
            this->*field = value.get<float>();
            return true;
        }
    for (const auto& [known, field] : switches)
        if (name == known) {
            this->*field = value.get<bool>();
            return true;
        }
    if (name == "burst") {
        burst = value.get<int>();
    } else if (name == "most") {
        most = value.get<int>();
    } else if (name == "room") {
        for (int i = 0; i < 3; ++i)
            room[i] = value.at(size_t(i)).get<float>();
    } else if (name == "colour") {
        colour = std::make_shared<Gradient>(ReadGradient(value));
    } else if (name == "facing") {
        constexpr std::string_view kWords[] = {"camera", "ground", "object", "way"};
        const auto word = std::ranges::find(kWords, value.get<std::string>());
        if (word == std::end(kWords))
            return false;
        facing = Facing(word - std::begin(kWords));
    } else if (name == "look") {
        material = LookOf(value.get_ref<const std::string&>());
    } else {
        return false;
    }
    return true;
}

const std::vector<LineRenderer*>& LineRenderer::All()
{
    return Lines();
}

void LineRenderer::OnEnable()
{
    Lines().push_back(this);
    m_part = WorldPainter::Part();
}

void LineRenderer::OnDisable()
{
    std::erase(Lines(), this);
    m_part.reset();
    Surface::Changed();
}

bool LineRenderer::SetField(std::string_view name, const nlohmann::json& value)
{
    if (name == "width")
        width = value.get<float>();
    else if (name == "colour")
        for (int i = 0; i < 4; ++i)
            colour[i] = value.at(size_t(i)).get<float>();
    else if (name == "look")
        material = LookOf(value.get_ref<const std::string&>());
    else
        return false;
    return true;
}

const std::vector<TrailRenderer*>& TrailRenderer::All()
{
    return Trails();
}

void TrailRenderer::OnEnable()
{
    m_points.clear();
    Trails().push_back(this);
    m_part = WorldPainter::Part();
}

void TrailRenderer::OnDisable()
{
    std::erase(Trails(), this);
    m_part.reset();
    Surface::Changed();
}

void TrailRenderer::OnLateFrame()
{
    const float seconds = float(Clock::GameFrameTime());
    for (Point& point : m_points)
        point.age += seconds;
    std::erase_if(m_points, [this](const Point& point) { return point.age >= time; });
    const glm::vec3 now = Owner().Place().WorldPosition();
    if (m_points.empty() || m_points.back().position != now)
        m_points.push_back({now, 0});
}

bool TrailRenderer::SetField(std::string_view name, const nlohmann::json& value)
{
    if (name == "time")
        time = value.get<float>();
    else if (name == "width")
        width = value.get<float>();
    else if (name == "colour")
        colour = ReadGradient(value);
    else if (name == "look")
        material = LookOf(value.get_ref<const std::string&>());
    else
        return false;
    return true;
}

} // namespace engine
