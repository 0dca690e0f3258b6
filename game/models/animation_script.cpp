#include "game/models/animation_script.h"

#include "engine/core/game_object.h"
#include "engine/core/scene_file.h"
#include "engine/world/animation.h"

#include <algorithm>

ENGINE_COMPONENT(AnimationScript)

void AnimationScript::OnWake()
{
    if (engine::Animation* animation = Owner().Get<engine::Animation>())
        animation->onEvent = [self = engine::Ref<AnimationScript>(this)](std::string_view function, int number) {
            if (self && function == "PlaySound")
                self->PlaySound(number);
            else if (self && function == "PlayEffect")
                self->PlayEffect(number);
        };
}

void AnimationScript::ResetParam()
{
    m_PlaySoundList.clear();
    m_OnHorse = false;
    m_SoundTile = Tile::invalid;
}

void AnimationScript::PlaySound(int32_t key)
{
    if (m_PlaySoundList.size() >= kMostSteps || m_SoundTile == Tile::invalid)
        return;
    const char* sound = m_OnHorse       ? "Sound/Character/FootSteps_Horse"
                        : key % 10 == 1 ? "Sound/Character/FootSteps_Run"
                                        : "Sound/Character/FootSteps_Walk";
    if (const int32_t id = PlayStep(sound, m_SoundTile, m_SoundPosition))
        m_PlaySoundList.push_back(id);
}

void AnimationScript::PlayEffect(int32_t magicId)
{
    if (m_MagicTarget)
        m_MagicTarget(magicId);
}

void AnimationScript::OnFrame()
{
    if (!m_PlaySoundList.empty())
        std::erase_if(m_PlaySoundList, [](int32_t id) { return !IsStepPlaying(id); });
}
