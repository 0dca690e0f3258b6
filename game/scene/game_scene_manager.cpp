#include "game/scene/game_scene_manager.h"

#include "common/text.h"
#include "game/base/timer_manager.h"
#include "game/data/map_tables.h"
#include "game/lua/lua_manager.h"
#include "game/scene/map_regions.h"
#include "game/scene/map_sound_manager.h"
#include "game/scene/scene_loader.h"
#include "game/scene/scene_player.h"
#include "game/scene/sound_help.h"
#include "game/scene/sound_manager.h"
#include "game/scene/tile_view.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/util/files/framework_config.h"
#include "game/util/layer_util.h"

#include "engine/core/input.h"
#include "engine/core/world.h"
#include "engine/world/collider.h"

GAME_CLASS(Manager, GameSceneManager)

namespace {

// The point of the ground that is seen at the pixel.
std::optional<glm::vec3> GroundAt(const engine::Camera& camera, glm::vec2 pixel, float length)
{
    glm::vec3 from, way;
    camera.Ray(pixel, from, way);
    const auto hit = engine::Rays::Cast(from, way, length, uint32_t(LayerUtil::TERRAIN_MASK));
    return hit ? std::optional(hit->point) : std::nullopt;
}

} // namespace

GameSceneManager::GameSceneManager() : m_MainCamera(Node::Make<::MainCamera>())
{
    Map.Loader().LevelWasLoaded = [this] {
        m_MainCamera->OnLevelWasLoaded();
        if (!m_EnableSceneEffect)
            EnableSceneEffect(false);
    };
}

// ---- Entering and leaving

void GameSceneManager::OnEnterGame()
{
    m_IsActive = true;
    Map.Loader().SetInGame(true);
    LuaManager& scripts = LuaManager::Instance();
    Map.Regions().m_MergeSafeZone = scripts.GetLuaGlobal("MergeSafeZone", false);
    if (const std::string list = scripts.GetLuaGlobal("CacheMapList", ""); list == "All")
        Map.m_CacheMapList.emplace();
    else if (!list.empty())
        for (const std::string_view name : common::Split(list, ','))
            (Map.m_CacheMapList ? *Map.m_CacheMapList : Map.m_CacheMapList.emplace()).emplace_back(name);
    if (!m_MainCamera->camera())
        m_MainCamera->StartUp();
    m_MainCamera->OnEnterGame();
}

bool GameSceneManager::OnEnterMap(const std::string& mapname, uint64_t mapcode)
{
    const bool isThere = Map.Data() && Map.MapName == mapname && !IsSceneLoading();
    Map.Regions().Clear();
    MapSoundManager::Instance().Leave();
    if (!Map.LoadMap(mapname))
        return false;
    Map.MapGUID = mapcode;
    if (const MapDB* row = MapDBMgr::Instance().GetByKeyName(mapname)) {
        IsRoleTakeGrid = !row->CrossHuman;
        IsMonsterTakeGrid = !row->CrossMonster;
    }
    Map.Regions().Build();
    if (isThere && !CloudMode::CloudUnRenderImages) { // else they come with the scene
        Map.Regions().AddEffect();
        if (!m_EnableSceneEffect)
            Map.Regions().SetEffectsActive(false);
    }
    MapSoundManager::Instance().Enter(Map);
    return true;
}

void GameSceneManager::OnExitGame()
{
    MapSoundManager::Instance().Leave();
    StopSounds();
    m_SoundInfo.clear(); // it begins anew with the next map
    Map.OnExitGame();
    Map.Loader().SetInGame(false);
    m_IsActive = false;
    m_MainCamera->SetDarkMask(false);
}

void GameSceneManager::OnLowMemory()
{
    Map.Loader().ClearCacheObj();
}

bool GameSceneManager::IsSceneLoading() const
{
    return Map.Loader().IsLoadingScene();
}

void GameSceneManager::OnRelease()
{
    if (m_IsActive)
        OnExitGame();
}

void GameSceneManager::OnUpdate()
{
    if (!m_IsActive)
        return;
    m_MainCamera->Update();
    Map.Update();
    if (const ScenePlayer* const player = ScenePlayer::Self(); player && m_EnableSceneEffect)
        Map.Regions().ShowNear(player->SceneTile());
    if (FrameworkConfig::TestMode)
        return;
    if (TimerManager::Instance().m_FrameCount % 10 == 0 && LuaManager::Instance().FunctionExist("PlayerReliveMain"))
        LuaManager::Instance().CallFunction("PlayerReliveMain");
    const int forced = GameStatus::Instance().m_ShowDarkMaskIgnoreDB;
    m_MainCamera->SetDarkMask(forced < 0 ? MapMask() : forced > 0);
}

void GameSceneManager::OnLateUpdate()
{
    if (m_IsActive)
        m_MainCamera->LateUpdate();
}

// ---- The map

std::string GameSceneManager::GetMapName() const
{
    const MapDB* row = MapDBMgr::Instance().GetByKeyName(Map.MapName);
    return row ? row->Name : std::string();
}

bool GameSceneManager::MapMask() const
{
    constexpr int kNight = 2;
    const GameStatus& status = GameStatus::Instance();
    const ScenePlayer* player = ScenePlayer::Self();
    if (!status.m_ShowDarkMask || !player || !player->IsAlive() || !status.m_IsEnterGame)
        return false;
    const MapDB* row = MapDBMgr::Instance().GetByKeyName(Map.MapName);
    return row && row->Mask == kNight;
}

void GameSceneManager::EnableSceneEffect(bool on)
{
    m_EnableSceneEffect = on;
    if (engine::GameObject* effects = engine::World::The().Find(SceneLoader::kSceneEffectRootName))
        effects->SetActive(on);
    Map.Regions().SetEffectsActive(on);
}

void GameSceneManager::SwitchDebugMode()
{
    TileView::Switch(Map);
}

// ---- The pointer

void GameSceneManager::FindMousePoint()
{
    const engine::Camera* camera = m_MainCamera->camera();
    if (!m_MouseOnPosDirty || !camera)
        return;
    m_MouseOnPosDirty = false;
    const std::optional<glm::vec3> point = GroundAt(*camera, engine::Input::PointerPosition(), 100);
    m_MouseOnPos = point.value_or(glm::vec3(0));
    if (!point)
        m_MouseOnTile = Tile::invalid;
    else if (Map.Data())
        m_MouseOnTile = Map.WorldToTile(*point);
}

const glm::vec3& GameSceneManager::MouseOnPos()
{
    FindMousePoint();
    return m_MouseOnPos;
}

Tile GameSceneManager::MouseOnTile()
{
    FindMousePoint();
    return m_MouseOnTile;
}

Tile GameSceneManager::GetMouseTile() const
{
    const engine::Camera* camera = m_MainCamera->camera();
    const auto& touches = engine::Input::Touches();
    if (!camera || touches.empty())
        return Tile::invalid;
    const std::optional<glm::vec3> point = GroundAt(*camera, touches.back().position, 150);
    return point ? Map.WorldToTile(*point) : Tile::invalid;
}

// ---- Sounds

void GameSceneManager::StopSounds()
{
    if (SoundManager* const sounds = Managers::Sound())
        sounds->StopAll();
    SoundHelp::Instance().StopAll();
}

int32_t GameSceneManager::StartMusic(const std::string& info)
{
    const std::vector<std::string_view> parts = common::Split(info, ':');
    const int32_t seconds = parts.size() > 1 ? common::WholeNumber<int32_t>(parts[1]).value_or(0) : 0;
    SoundManager* sounds = Managers::Sound();
    return sounds ? sounds->Play2D(fmt::format("Sound/BGM/{}", parts[0]), SOUNDEFFECTTYPE_2D_BGM, 0, 0, true,
                                   seconds * 1000)
                  : 0;
}

void GameSceneManager::PlayBGM(const std::string& info)
{
    if (info == m_SoundInfo)
        return;
    if (SoundManager* sounds = Managers::Sound())
        sounds->StopBGM();
    m_SoundInfo = info; // a silent map's too, or the same music wouldn't come back after it
    if (!info.empty())
        StartMusic(info);
}

bool GameSceneManager::ResumeBGM()
{
    return !m_SoundInfo.empty() && StartMusic(m_SoundInfo) != 0;
}

int32_t GameSceneManager::GetMapBGMLoopCount(const std::string& map) const
{
    const auto found = m_BGMLoopCountMap.find(map);
    return found == m_BGMLoopCountMap.end() || found->second < 1 ? -1 : found->second;
}
