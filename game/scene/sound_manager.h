// The manager of music and sounds.
#pragma once

#include "game/framework/managers.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class AudioClip;
class AudioSource;
} // namespace engine

// What a sound is for, which decides how loud it is.
enum eSoundEffectType : int {
    SOUNDEFFECTTYPE_NONE,
    SOUNDEFFECTTYPE_2D_BGM,
    SOUNDEFFECTTYPE_3D_ESE,
    SOUNDEFFECTTYPE_3D_SSE,
    SOUNDEFFECTTYPE_3D_TSE,
    SOUNDEFFECTTYPE_2D_WND,
    SOUNDEFFECTTYPE_2D_EVT,
    SOUNDEFFECTTYPE_2D_NPC
};

class SoundManager : public Manager {
public:
    // By the sound's asset name. Music takes the place of what plays as music.
    void Play2D(const std::string& name, eSoundEffectType type);

protected:
    void OnUpdate() override;
    void OnRelease() override;

private:
    struct Playing {
        engine::Ref<engine::AudioSource> source;
        std::shared_ptr<engine::AudioClip> clip;
        eSoundEffectType type;
    };
    void Begin(std::shared_ptr<engine::AudioClip> clip, eSoundEffectType type);
    static void End(const Playing& sound);

    std::vector<Playing> m_playing;
};
