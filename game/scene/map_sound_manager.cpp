#include "game/scene/map_sound_manager.h"

#include "game/scene/map.h"
#include "game/scene/scene_player.h"
#include "game/scene/sound_manager.h"

void MapSoundManager::Enter(const Map& map)
{
    Leave();
    m_Map = &map;
    m_Playing.resize(map.Data() ? map.Data()->m_Sounds.size() : 0);
}

void MapSoundManager::Leave()
{
    SoundManager* sounds = Managers::Sound();
    for (const Playing& one : m_Playing)
        if (sounds && one.m_SoundID)
            sounds->Stop(one.m_SoundID);
    m_Playing.clear();
    m_Map = nullptr;
}

void MapSoundManager::Update()
{
    const ScenePlayer* player = ScenePlayer::Self();
    SoundManager* sounds = Managers::Sound();
    if (!player || !sounds || !m_Map || !m_Map->Data())
        return;
    const Tile tile = player->SceneTile();
    for (size_t i = 0; i < m_Playing.size(); ++i) {
        const MapSoundObj& sound = m_Map->Data()->m_Sounds[i];
        Playing& playing = m_Playing[i];
        const bool isNear = sound.Grid.Distance(tile) <= int32_t(sound.Distance);
        if (isNear == (playing.m_SoundID != 0))
            continue;
        if (!isNear) {
            sounds->Stop(std::exchange(playing.m_SoundID, 0));
            continue;
        }
        if (!playing.Pos)
            playing.Pos = m_Map->TileToWorld(sound.Grid, true);
        playing.m_SoundID = sounds->Play(
            {.nType = SOUNDTYPE_3D, .EventFullName = sound.SoundName, .Pos = *playing.Pos, .Loop = sound.Loop},
            SOUNDEFFECTTYPE_3D_ESE);
    }
}
