#include "engine/world/timeline.h"

#include "common/json.h"
#include "engine/core/clock.h"
#include "engine/core/scene_file.h"
#include "engine/core/world.h"
#include "engine/world/animation.h"

#include <glm/common.hpp>

#include <algorithm>

namespace engine {
namespace {

ENGINE_COMPONENT(Timeline)

glm::vec3 Vector(const nlohmann::json& value)
{
    return {value.at(0).get<float>(), value.at(1).get<float>(), value.at(2).get<float>()};
}

// The short way round.
glm::vec3 MixAngles(const glm::vec3& from, const glm::vec3& to, float part)
{
    const glm::vec3 way = glm::mod(to - from + 180.f, 360.f) - 180.f;
    return from + way * part;
}

} // namespace

void Timeline::Play()
{
    m_isPlaying = true;
    Evaluate();
}

void Timeline::Place(const Track& track, float time)
{
    if (track.keys.empty())
        return;
    const auto next = std::ranges::upper_bound(track.keys, time, {}, &Key::time);
    const Key& to = next == track.keys.end() ? track.keys.back() : *next;
    const Key& from = next == track.keys.begin() ? to : *(next - 1);
    const float span = to.time - from.time;
    const float part = span > 0 ? glm::smoothstep(0.f, 1.f, (time - from.time) / span) : 0;
    Transform& place = track.object->Place();
    place.SetPosition(glm::mix(from.position, to.position, part));
    place.SetEulerDegrees(MixAngles(from.angles, to.angles, part));
}

void Timeline::Move(const Track& track, float time, bool isPlaying)
{
    const auto next = std::ranges::upper_bound(track.motions, time, {}, &Motion::time);
    Animation* animation = track.object->Get<Animation>();
    if (next == track.motions.begin() || !animation)
        return;
    const Motion& motion = *(next - 1);
    const Animation::State state = animation->Find(motion.name);
    if (!state || (isPlaying && state->enabled && animation->IsPlaying(motion.name)))
        return;
    animation->Play(motion.name);
    state->time = time - motion.time;
    animation->Pose();
}

void Timeline::Apply(bool isPlaying) const
{
    for (const Track& track : tracks)
        if (track.object) {
            Place(track, float(time));
            Move(track, float(time), isPlaying);
        }
}

void Timeline::OnWake()
{
    for (size_t i = 0; i < tracks.size() && i < m_names.size(); ++i) {
        GameObject* below = Owner().Name() == m_names[i] ? &Owner() : Owner().Find(m_names[i], true);
        tracks[i].object = below ? below : World::The().Find(m_names[i]);
    }
    m_names.clear();
    if (playsByItself)
        Play();
}

void Timeline::OnFrame()
{
    if (!m_isPlaying)
        return;
    time = std::min(time + Clock::GameFrameTime(), duration);
    Apply(true);
    m_isPlaying = time < duration;
}

bool Timeline::SetField(std::string_view name, const nlohmann::json& value)
{
    if (name == "duration") {
        duration = value.get<double>();
    } else if (name == "playsByItself") {
        playsByItself = value.get<bool>();
    } else if (name == "tracks") {
        for (const nlohmann::json& entry : value) {
            Track& track = tracks.emplace_back();
            track.source = entry.at("source").get<std::string>();
            m_names.push_back(entry.value("object", track.source));
            for (const nlohmann::json& key : entry.value("keys", nlohmann::json::array()))
                track.keys.push_back({key.at(0).get<float>(), Vector(key.at(1)), Vector(key.at(2))});
            for (const nlohmann::json& motion : entry.value("motions", nlohmann::json::array()))
                track.motions.push_back({motion.at(0).get<float>(), motion.at(1).get<std::string>()});
        }
    } else {
        return Behaviour::SetField(name, value);
    }
    return true;
}

} // namespace engine
