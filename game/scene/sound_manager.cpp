#include "game/scene/sound_manager.h"

#include "game/base/not_built.h"
#include "game/gui/gui_calls.h"
#include "game/resources/resource_manager.h"

#include "engine/audio/audio_source.h"
#include "engine/core/game_object.h"

GAME_CLASS(Manager, SoundManager)

static const bool s_plays = GuiCalls::Play2D.Fill([](const char* path) {
    if (SoundManager* sounds = Managers::Sound())
        sounds->Play2D(path, SOUNDEFFECTTYPE_2D_WND);
});

void SoundManager::Play2D(const std::string& name, eSoundEffectType type)
{
    if (name.empty())
        return;
    ResourceManager::Instance().LoadAssetAsync<engine::AudioClip>(
        name, [this, type](const std::string&, std::shared_ptr<engine::AudioClip> clip) {
            if (clip)
                Begin(std::move(clip), type);
        });
}

void SoundManager::Begin(std::shared_ptr<engine::AudioClip> clip, eSoundEffectType type)
{
    NotBuilt("volumes and muting of sounds");
    for (size_t i = m_playing.size(); i-- > 0 && type == SOUNDEFFECTTYPE_2D_BGM;)
        if (m_playing[i].type == type) {
            End(m_playing[i]);
            m_playing.erase(m_playing.begin() + ptrdiff_t(i));
        }
    engine::GameObject* object = engine::GameObject::Create("Sound");
    object->KeepAcrossScenes();
    engine::AudioSource* source = object->Add<engine::AudioSource>();
    source->SetVolume(type >= SOUNDEFFECTTYPE_3D_ESE && type <= SOUNDEFFECTTYPE_3D_TSE ? 0.6f : 0.8f);
    source->SetClip(clip);
    source->Play();
    m_playing.push_back({source, std::move(clip), type});
}

void SoundManager::End(const Playing& sound)
{
    if (sound.source)
        sound.source->Owner().Destroy();
    ResourceManager::Instance().Destroy(sound.clip);
}

void SoundManager::OnUpdate()
{
    std::erase_if(m_playing, [](const Playing& sound) {
        if (sound.source && sound.source->IsPlaying())
            return false;
        End(sound);
        return true;
    });
}

void SoundManager::OnRelease()
{
    for (const Playing& sound : std::exchange(m_playing, {}))
        End(sound);
}
