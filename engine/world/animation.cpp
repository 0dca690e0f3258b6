#include "engine/world/animation.h"

#include "common/json.h"
#include "engine/core/clock.h"
#include "engine/core/scene_file.h"
#include "engine/gfx/surface.h"
#include "engine/world/scenery.h"

#include <glm/common.hpp>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float kReachOfModel = 3; // metres from its object that a model may fill

WrapMode ModeOf(const AnimationState& state, WrapMode otherwise)
{
    const WrapMode mode = state.wrapMode == WrapMode::Default ? otherwise : state.wrapMode;
    return mode == WrapMode::Default ? WrapMode::Once : mode;
}

// Where in the clip a state is that has run for `time`.
float PlaceInClip(float time, float length, WrapMode mode)
{
    if (length <= 0)
        return 0;
    if (mode == WrapMode::Loop)
        return time - std::floor(time / length) * length;
    if (mode == WrapMode::PingPong)
        return length - std::abs(time - std::floor(time / (2 * length)) * 2 * length - length);
    return std::clamp(time, 0.f, length);
}

} // namespace

ENGINE_COMPONENT(Animation)

void Animation::FindBones()
{
    if (!m_bones.empty())
        return;
    const auto add = [this](const auto& self, GameObject& object) -> void {
        const Transform& place = object.Place();
        m_bones.push_back({&object, object.Name(), {place.Position(), place.Rotation(), place.Scale()}, {}, 0});
        for (size_t i = 0; i < object.ChildCount(); ++i)
            self(self, *object.Child(i));
    };
    add(add, Owner());
}

void Animation::Bind(AnimationState& state) const
{
    for (const AnimationClip::Track& track : state.m_clip->Tracks()) {
        const auto bone = std::ranges::find(m_bones, track.bone, &Bone::name);
        state.m_bones.push_back(bone == m_bones.end() ? -1 : int(bone - m_bones.begin()));
    }
}

void Animation::OnWake()
{
    FindBones();
    if (clip && !Find(clip->Name()))
        AddClip(clip, clip->Name());
}

void Animation::OnEnable()
{
    if (playsByItself && clip && !IsPlaying())
        for (const State& state : m_states)
            if (state->m_clip == clip) {
                Play(state->m_name);
                break;
            }
}

const Animation::State& Animation::AddClip(std::shared_ptr<AnimationClip> added, std::string_view name)
{
    FindBones();
    RemoveClip(name);
    auto state = std::make_shared<AnimationState>();
    state->m_name = name;
    state->m_clip = std::move(added);
    Bind(*state);
    return m_states.emplace_back(std::move(state));
}

void Animation::RemoveClip(std::string_view name)
{
    const auto found = std::ranges::find(m_states, name, [](const State& state) { return state->Name(); });
    if (found == m_states.end())
        return;
    (*found)->enabled = false;
    m_states.erase(found);
}

Animation::State Animation::Find(std::string_view name) const
{
    for (const State& state : m_states)
        if (state->m_name == name)
            return state;
    return nullptr;
}

bool Animation::CrossFade(std::string_view name, float seconds)
{
    const State next = Find(name);
    if (!next)
        return false;
    const bool fades = seconds > 0 && IsPlaying();
    if (!next->enabled && next->time >= next->Length() && ModeOf(*next, wrapMode) == WrapMode::Once)
        next->time = 0;
    for (const State& state : m_states) {
        if (state == next || state->layer != next->layer || !state->enabled)
            continue;
        state->m_fade = fades ? -state->weight / seconds : 0;
        state->enabled = fades;
        state->weight = fades ? state->weight : 0;
    }
    next->m_fade = fades ? (1 - (next->enabled ? next->weight : 0)) / seconds : 0;
    next->weight = fades ? (next->enabled ? next->weight : 0) : 1;
    next->enabled = true;
    return true;
}

void Animation::Stop()
{
    for (const State& state : m_states) {
        state->enabled = false;
        state->time = state->weight = state->m_fade = 0;
    }
}

void Animation::Stop(std::string_view name)
{
    if (const State state = Find(name)) {
        state->enabled = false;
        state->time = state->weight = state->m_fade = 0;
    }
}

bool Animation::IsPlaying() const
{
    return std::ranges::any_of(m_states, [](const State& state) { return state->enabled; });
}

bool Animation::IsPlaying(std::string_view name) const
{
    const State state = Find(name);
    return state && state->enabled;
}

void Animation::TellEvents(const AnimationState& state, float from, float to)
{
    if (!onEvent || state.Clip()->Events().empty() || to <= from)
        return;
    const float length = state.Length();
    const bool loops = ModeOf(state, wrapMode) == WrapMode::Loop && length > 0;
    const float turn = loops ? std::floor(from / length) * length : 0;
    const Ref<Animation> self(this);
    const std::shared_ptr<AnimationClip> held = state.Clip(); // its events may take it away
    for (int pass = 0; pass < (loops ? 2 : 1); ++pass)        // of a long frame only the last turn
        for (const AnimationClip::Event& event : held->Events())
            if (const float at = turn + float(pass) * length + event.time; at >= from && at < to && self && onEvent)
                onEvent(event.function, event.number);
}

void Animation::Advance(AnimationState& state, float seconds)
{
    if (state.m_fade != 0) {
        state.weight = std::clamp(state.weight + state.m_fade * seconds, 0.f, 1.f);
        if (state.weight == 0 && state.m_fade < 0) {
            state.enabled = false;
            state.time = state.m_fade = 0;
            return;
        }
        if (state.weight == 1)
            state.m_fade = 0;
    }
    const float before = state.time;
    state.time += seconds * state.speed * speed;
    if (ModeOf(state, wrapMode) == WrapMode::Once && state.time >= state.Length()) {
        state.enabled = false;
        state.time = state.weight = 0;
        TellEvents(state, before, state.Length() + 1e-4f);
        return;
    }
    TellEvents(state, before, state.time);
    // After days a number of this size would stand still.
    constexpr float kLong = 1000;
    const WrapMode mode = ModeOf(state, wrapMode);
    const float round = state.Length() * (mode == WrapMode::PingPong ? 2 : 1);
    if (state.time > kLong && round > 0 && (mode == WrapMode::Loop || mode == WrapMode::PingPong))
        state.time = std::fmod(state.time, round);
}

void Animation::OnFrame()
{
    const float seconds = float(Clock::GameFrameTime());
    const Ref<Animation> self(this);
    bool moves = false;
    for (size_t i = 0; i < m_states.size() && self; ++i) {
        if (!m_states[i]->enabled)
            continue;
        const State state = m_states[i]; // its events may take it away
        moves = true;
        Advance(*state, seconds);
    }
    if (!moves || !self || IsDestroyed())
        return;
    const Transform& place = Owner().Place();
    const glm::mat4& toWorld = place.ToWorld();
    const float scale = std::max(1.f, glm::length(glm::vec3(toWorld[1])));
    if (Scenery::WasSeen({place.WorldPosition() + glm::vec3(0, 1, 0), kReachOfModel * scale}))
        Pose();
}

void Animation::Pose()
{
    const auto moves = [](const State& state) { return state->enabled && state->weight > 0; };
    const auto only = std::ranges::find_if(m_states, moves);
    if (only == m_states.end())
        return;
    if ((*only)->weight == 1 && std::find_if(only + 1, m_states.end(), moves) == m_states.end()) {
        const AnimationState& state = **only; // nothing to blend
        state.m_clip->Sample(PlaceInClip(state.time, state.Length(), ModeOf(state, wrapMode)), m_poses);
        for (size_t i = 0; i < m_poses.size(); ++i) {
            const Bone* const bone = state.m_bones[i] < 0 ? nullptr : &m_bones[size_t(state.m_bones[i])];
            if (GameObject* const object = bone ? bone->object.Get() : nullptr) {
                const AnimationClip::Track& track = state.m_clip->Tracks()[i];
                Transform& place = object->Place();
                place.SetPosition(track.moves ? m_poses[i].position : bone->rest.position);
                place.SetRotation(track.turns ? m_poses[i].rotation : bone->rest.rotation);
                place.SetScale(track.scales ? m_poses[i].scale : bone->rest.scale);
            }
        }
        return;
    }
    for (const State& state : m_states)
        if (state->enabled && state->weight > 0) {
            const float weight = state->weight;
            state->m_clip->Sample(PlaceInClip(state->time, state->Length(), ModeOf(*state, wrapMode)), m_poses);
            for (size_t i = 0; i < m_poses.size(); ++i) {
                if (state->m_bones[i] < 0)
                    continue;
                Bone& bone = m_bones[size_t(state->m_bones[i])];
                const AnimationClip::Track& track = state->m_clip->Tracks()[i];
                const glm::vec3& position = track.moves ? m_poses[i].position : bone.rest.position;
                const glm::vec3& scale = track.scales ? m_poses[i].scale : bone.rest.scale;
                const glm::quat& rotation = track.turns ? m_poses[i].rotation : bone.rest.rotation;
                if (bone.weight == 0)
                    bone.sum = {position * weight, rotation * weight, scale * weight};
                else
                    bone.sum = {bone.sum.position + position * weight,
                                bone.sum.rotation +
                                    rotation * (glm::dot(bone.sum.rotation, rotation) < 0 ? -weight : weight),
                                bone.sum.scale + scale * weight};
                bone.weight += weight;
            }
        }
    for (Bone& bone : m_bones) {
        if (bone.weight == 0)
            continue;
        const float part = 1 / std::exchange(bone.weight, 0.f);
        GameObject* object = bone.object.Get();
        if (!object)
            continue;
        Transform& place = object->Place();
        place.SetPosition(bone.sum.position * part);
        place.SetRotation(glm::normalize(bone.sum.rotation));
        place.SetScale(bone.sum.scale * part);
    }
}

bool Animation::SetField(std::string_view name, const nlohmann::json& value)
{
    if (name == "play")
        playsByItself = value.get<bool>();
    else if (name == "wrap")
        wrapMode = WrapMode(value.get<int>());
    else
        return false;
    return true;
}

} // namespace engine
