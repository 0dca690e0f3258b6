// Plays actions on a node's model and answers what it plays. Without a model it answers "no" to everything. Main thread
// only.
#pragma once

#include "game/models/animation_type.h"

#include "engine/world/animation.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

enum class eAniamtionWrapMode : int {
    Default = 0,
    Once = 1,
    Loop = 2,
    PingPong = 4,
    ClampForever = 8,
    PlayOnEnd = 16 // shows the last moment and holds it
};

class AnimationCtrl {
public:
    using State = engine::Animation::State;

    // Takes another model's component, or none.
    void ResetModel(engine::Animation* animation);
    engine::Animation* animation() const { return m_animation.Get(); }
    bool enabled() const { return m_animation && m_animation->IsEnabled(); }

    // False when the model has no such movement. A loop that plays already goes on where it is. A negative fade takes
    // 0.1 s out of another movement, and none from rest.
    bool PlayAnimation(std::string_view name, float speed = 1, float startNormalizedTime = 0,
                       eAniamtionWrapMode wrapMode = eAniamtionWrapMode::Loop, float fadeLength = -1);
    bool PlayAnimation(int action, float speed = 1, float startNormalizedTime = 0,
                       eAniamtionWrapMode wrapMode = eAniamtionWrapMode::Loop, float fadeLength = -1)
    {
        return PlayAnimation(AnimationType::GetName(action), speed, startNormalizedTime, wrapMode, fadeLength);
    }
    void StopAnimation(int action);
    void StopAllAnimation();

    State GetAnimationState(std::string_view name) const;
    State GetAnimationState(int action) const { return GetAnimationState(AnimationType::GetName(action)); }
    bool IsAnimationExist(std::string_view name) const { return GetAnimationState(name) != nullptr; }
    bool IsAnimationExist(int action) const { return GetAnimationState(action) != nullptr; }
    float GetAnimationLength(std::string_view name) const; // seconds
    float GetAnimationLength(int action) const { return GetAnimationLength(AnimationType::GetName(action)); }
    // Asks the movement with the prefix when there is one.
    bool IsAnimationPlaying(std::string_view name, std::string_view prefix = {}) const;
    bool IsAnimationPlaying(int action) const { return IsAnimationPlaying(AnimationType::GetName(action)); }

    // How long a movement had run when it was left; a loop that is taken up again at once goes on there.
    void SetPlayTime(std::string_view name, float time)
    {
        m_AnimationPlayTime.insert_or_assign(std::string(name), time);
    }
    float GetPlayTime(std::string_view name) const;

    State CurrentAnimState;

private:
    engine::Ref<engine::Animation> m_animation;
    std::vector<State> m_animationStates; // when the model came
    std::map<std::string, float, std::less<>> m_AnimationPlayTime;
};
