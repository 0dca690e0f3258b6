// What the player's choices do to the world: to its picture, its sounds and its roles.
#include "game/framework/managers.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/record_manager.h"
#include "game/scene/scene_loader.h"
#include "game/scene/sound_help.h"
#include "game/scene/sound_manager.h"
#include "game/session/cloud_mode.h"
#include "game/settings/audio_setting.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/graphics_setting.h"

#include "engine/core/device.h"
#include "engine/gfx/texture.h"
#include "engine/world/scenery.h"

namespace {

const GameSettingParse& Settings()
{
    return GameSettingParse::Instance();
}

// ---- The picture

template <class Set>
void OfImage(Set set)
{
    const MainCamera* const camera = MainCamera::Current();
    if (engine::ImageEffects* const effects = camera ? camera->Effects() : nullptr; effects && !CloudMode::CloudClient)
        set(*effects);
}

template <void (RoleManager::*SetStatic)(bool)>
void TurnShadows(bool areDynamic)
{
    if (RoleManager* const roles = Managers::Role())
        (roles->*SetStatic)(!areDynamic);
}

void TurnFog(bool on)
{
    const GameSceneManager* const scene = Managers::Scene();
    if (!scene || !scene->Map.Loader().IsFogMap()) // else it belongs to the map
        engine::Scenery::The().fog.on = on;
}

using Graphics = GameGraphicsQualityConfigDataPool;

const bool s_pictures =
    Graphics::Effects[HIGHSHADOWQUALITY].Fill([](bool on) { engine::Scenery::The().shadows.fine = on; }) &&
    Graphics::Effects[PLAYERDYNAMICSHADOW].Fill(TurnShadows<&RoleManager::SetPlayerStaticShadow>) &&
    Graphics::Effects[MONSTERDYNAMICSHADOW].Fill(TurnShadows<&RoleManager::SetMonsterStaticShadow>) &&
    Graphics::Effects[NPCDYNAMICSHADOW].Fill(TurnShadows<&RoleManager::SetNPCStaticShadow>) &&
    Graphics::Effects[HIGHFRAME].Fill(
        [](bool on) { engine::Screen::targetFrameRate = SystemSetting::FrameRate = on ? 60 : 30; }) &&
    Graphics::Effects[FULLSCREENANTIALIASING].Fill(
        [](bool on) { OfImage([on](engine::ImageEffects& image) { image.smoothsEdges = on; }); }) &&
    Graphics::Effects[FULLSCREENEFFECTS].Fill(
        [](bool on) { OfImage([on](engine::ImageEffects& image) { image.bloom = on ? 0.4f : 0; }); }) &&
    Graphics::Effects[FULLSCREENSHARPEN].Fill(
        [](bool on) { OfImage([on](engine::ImageEffects& image) { image.sharpen = on ? 1 : 0; }); }) &&
    Graphics::Effects[HIGHTEXTUREQUALITY].Fill([](bool on) { engine::Texture::halfDetail = !on; }) &&
    Graphics::Effects[ENABLEFOG].Fill(TurnFog) && Graphics::Effects[ENABLESHAKE].Fill([](bool on) {
        if (MainCamera* const camera = MainCamera::Current())
            camera->SetEnableShake(on);
    }) &&
    Graphics::Effects[ENABLEVSYNC].Fill([](bool on) { engine::Screen::verticalSync = on; }) &&
    Graphics::ApplyNumbers.Fill([](const GameGraphicsQualitySettingData& stored) {
        if (RoleManager* const roles = Managers::Role())
            roles->SetShowPlayerMaxNum(stored.m_PlayerMaxNum);
        if (MainCamera* const camera = MainCamera::Current())
            camera->SetBrightness(stored.m_Brightness);
    });

const bool s_camera = MainCamera::SavedZoomLevel.Fill([] {
    return Settings().GetGameGraphicsQualitySettingData()->m_ZoomLevel;
}) && MainCamera::SaveZoomLevel.Fill([](int32_t level) {
    Settings().GetGameGraphicsQualitySettingData()->m_ZoomLevel = level; // the file follows when the game rests
}) && SceneLoader::IsFogWanted.Fill([] {
    return Settings().GetGameGraphicsQualitySettingData()->m_GraphicsQualityData[ENABLEFOG];
});

// ---- Roles

const bool s_clothes = GameBasicConfigDataPool::HidesHats.Fill([](bool on) { Player::HIDE_HAT = on; }) &&
                       GameBasicConfigDataPool::HidesShields.Fill([](bool on) { Player::HIDE_SHIELD = on; }) &&
                       GameBasicConfigDataPool::HidesBuffMagic.Fill([](bool on) {
                           if (RoleManager* const roles = Managers::Role())
                               roles->SetBuffMagicVisible(!on);
                       });
const bool s_roles = GameBasicConfigDataPool::ShowsMonsterHealth.Fill([](bool on) {
    if (RoleManager* const roles = Managers::Role())
        roles->SetShowMonsterHpText(on);
});

// ---- Sounds

void ApplyAudio(const GameAudioSetting& audio)
{
    const float music = float(audio.m_nBGMVol) / 100, effects = float(audio.m_nSEVol) / 100;
    if (SoundManager* const sounds = Managers::Sound()) {
        sounds->m_MusicVolume = music;
        sounds->m_EvSndVolume = sounds->m_SndEfVolume = effects;
        sounds->m_bBGMMute = audio.m_bBGMMute;
        sounds->m_bSEMute = audio.m_bSEMute;
        sounds->SetMiniMute(audio.m_bMiniMute);
        sounds->SetAllMute(audio.m_bAllMute);
        sounds->UpdateVolume();
    }
    SoundHelp& files = SoundHelp::Instance();
    files.SetAllMute(audio.m_bAllMute);
    files.SetSEMute(audio.m_bSEMute);
    files.SetDAMute(!audio.m_bMiniMute);
    files.m_Volume = effects;
    files.UpdateVolume();
}

const bool s_sounds =
    GameAudioConfigDataPool::Apply.Fill(ApplyAudio) && RecordManager::SavedMutes.Fill([](bool& effects, bool& music) {
        const GameAudioSetting& audio = *Settings().GetGameAudioSetting();
        effects = audio.m_bSEMute;
        music = audio.m_bBGMMute;
    });

} // namespace
