#include "game/models/animation_ctrl.h"

#include "engine/core/clock.h"

using engine::WrapMode;

void AnimationCtrl::ResetModel(engine::Animation* animation)
{
    m_animation = animation;
    m_animationStates.clear();
    CurrentAnimState = nullptr;
    if (!animation)
        return;
    animation->Stop();
    m_animationStates = animation->States();
}

bool AnimationCtrl::PlayAnimation(std::string_view name, float speed, float startNormalizedTime,
                                  eAniamtionWrapMode wrapMode, float fadeLength)
{
    const State state = GetAnimationState(name);
    if (!state)
        return false;
    if (wrapMode == eAniamtionWrapMode::PlayOnEnd) {
        state->wrapMode = WrapMode::ClampForever;
        state->SetNormalizedTime(1);
        CurrentAnimState = state;
        return m_animation->Play(name);
    }
    if (fadeLength < 0)
        fadeLength = m_animation->IsPlaying() ? 0.1f : 0;
    if (startNormalizedTime == 0 && wrapMode == eAniamtionWrapMode::Loop) {
        const bool wasLeftJustNow = GetPlayTime(name) + state->time > engine::Clock::GameTime() - 0.1;
        if (state->enabled || wasLeftJustNow)
            startNormalizedTime = state->NormalizedTime();
    }
    constexpr float kShortestPlay = 0.03f, kShortClipsPerSecond = 30;
    if (state->Length() / speed < kShortestPlay)
        speed = state->Length() * kShortClipsPerSecond;
    state->layer = 0;
    state->wrapMode = WrapMode(int(wrapMode));
    state->speed = speed;
    state->SetNormalizedTime(startNormalizedTime);
    CurrentAnimState = state;
    return m_animation->CrossFade(name, fadeLength);
}

void AnimationCtrl::StopAnimation(int action)
{
    for (const State& state : m_animationStates)
        if (state->enabled && AnimationType::GetType(state->Name()) == action)
            state->enabled = false;
}

void AnimationCtrl::StopAllAnimation()
{
    if (m_animation)
        m_animation->Stop();
}

AnimationCtrl::State AnimationCtrl::GetAnimationState(std::string_view name) const
{
    return m_animation ? m_animation->Find(name) : nullptr;
}

float AnimationCtrl::GetAnimationLength(std::string_view name) const
{
    const State state = GetAnimationState(name);
    return state ? state->Length() : 0;
}

bool AnimationCtrl::IsAnimationPlaying(std::string_view name, std::string_view prefix) const
{
    if (!m_animation)
        return false;
    if (prefix.empty() && CurrentAnimState && CurrentAnimState->enabled && CurrentAnimState->Name() == name)
        return true; // asked in each frame, and mostly so
    if (!prefix.empty())
        if (const State state = m_animation->Find(std::string(prefix).append(name)))
            return state->enabled;
    return m_animation->IsPlaying(name);
}

float AnimationCtrl::GetPlayTime(std::string_view name) const
{
    const auto found = m_AnimationPlayTime.find(name);
    return found == m_AnimationPlayTime.end() ? 0 : found->second;
}
