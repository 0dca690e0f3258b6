// Plays movements on the model below its object. Main thread only.
//
//     Animation* animation = model->Get<Animation>();
//     animation->AddClip(clip, "Run");
//     animation->CrossFade("Run", 0.2f);
//     if (!animation->IsPlaying("Attack")) ...
//
// Time runs on when nobody sees the model; only its bones rest then. A state that someone holds stays valid after its
// clip was taken away, and does nothing.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/game_object.h"
#include "engine/world/animation_clip.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class AnimationState {
public:
    const std::string& Name() const { return m_name; }
    const std::shared_ptr<AnimationClip>& Clip() const { return m_clip; }
    float Length() const { return m_clip->Length(); }

    bool enabled = false; // it moves the model, as far as its weight goes
    float time = 0;       // seconds, running on in loops
    float speed = 1;
    float weight = 0;
    int layer = 0; // starting one stops the others of its layer
    WrapMode wrapMode = WrapMode::Default;

    float NormalizedTime() const { return Length() > 0 ? time / Length() : 0; }
    void SetNormalizedTime(float part) { time = part * Length(); }

private:
    friend class Animation;
    std::string m_name;
    std::shared_ptr<AnimationClip> m_clip;
    std::vector<int> m_bones; // of the animation's list, -1 where the model has none; one for each track
    float m_fade = 0;         // change of the weight in a second
};

class Animation final : public Behaviour {
public:
    using State = std::shared_ptr<AnimationState>;

    // Whether the clip below starts when the model becomes active.
    bool playsByItself = true;
    std::shared_ptr<AnimationClip> clip;
    WrapMode wrapMode = WrapMode::Default; // of states that have none of their own; Default plays once
    float speed = 1;                       // of all
    // The clips' events, as they are passed. May do anything, destroying the model included.
    std::function<void(std::string_view function, int number)> onEvent;

    // Replaces what had the name.
    const State& AddClip(std::shared_ptr<AnimationClip> clip, std::string_view name);
    void RemoveClip(std::string_view name);
    State Find(std::string_view name) const; // or none
    const std::vector<State>& States() const { return m_states; }

    // False when there is no such state. A running loop goes on where it is.
    bool Play(std::string_view name) { return CrossFade(name, 0); }
    bool CrossFade(std::string_view name, float seconds);
    void Stop();
    void Stop(std::string_view name);
    bool IsPlaying() const;
    bool IsPlaying(std::string_view name) const;

    // Places the bones now, seen or not.
    void Pose();

    void OnWake() override;
    void OnEnable() override;
    void OnFrame() override;
    // "play" (bool), "wrap" (number).
    bool SetField(std::string_view name, const nlohmann::json& value) override;

private:
    struct Bone {
        Ref<GameObject> object;
        std::string name;
        BonePose rest;
        BonePose sum;
        float weight = 0;
    };
    void FindBones();
    void Bind(AnimationState& state) const;
    void Advance(AnimationState& state, float seconds);
    void TellEvents(const AnimationState& state, float from, float to);

    std::vector<Bone> m_bones; // as they were before anything was hung onto them
    std::vector<State> m_states;
    std::vector<BonePose> m_poses;
};

} // namespace engine
