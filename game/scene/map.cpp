#include "game/scene/map.h"

#include "game/base/debug.h"
#include "game/data/map_tables.h"
#include "game/resources/resource_manager.h"
#include "game/scene/map_regions.h"
#include "game/scene/scene_expand_util.h"
#include "game/scene/scene_loader.h"
#include "game/session/cloud_mode.h"
#include "game/session/platform.h"
#include "game/util/layer_util.h"
#include "game/util/values/string_ex.h"

#include "engine/core/world.h"
#include "engine/world/collider.h"
#include "engine/world/scenery.h"

#include <algorithm>

using engine::GameObject;

Map::Map() : m_SceneLoader(std::make_unique<SceneLoader>(*this)), m_Regions(std::make_unique<MapRegions>(*this)) {}

Map::~Map()
{
    m_SceneLoader.reset(); // which asks its map to the end
    for (const engine::Ref<GameObject>& object : {m_TerrainCollider, m_CacheTerrainLight})
        if (object)
            object->Destroy();
}

// ---- Entering and leaving

bool Map::LoadMap(const std::string& mapName)
{
    if (mapName == MapName && m_Data)
        return true;
    ShowDefaultTerrain();
    bool isNew = false;
    m_Loding = true;
    const bool isRead = Guarded("加载map文件错误！", [&] { isNew = ReadData(mapName); }) && m_Data;
    m_Loding = false;
    if (!isRead || m_Data->m_SceneFile.empty()) {
        CDebug::LogError("加载map文件错误！");
        OnExitGame();
        return false;
    }
    SetSceneActive(false);
    if (!isNew)
        UpdateRolePos();
    SceneFile = CloudMode::CloudUnRenderImages ? kEmptyScene : m_Data->m_SceneFile;
    m_SceneLoader->LoadScene("Resource3D/ArtResource/Scene/Map/" + SceneFile);
    return true;
}

// Answers whether the map is seen for the first time. Without data there is no such map.
bool Map::ReadData(const std::string& mapName)
{
    m_Data = nullptr;
    ++m_GroundVersion;
    MapName.clear();
    const MapDB* row = MapDBMgr::Instance().GetByKeyName(mapName);
    if (!row) {
        CDebug::LogError("DB不存在地图名：{}", mapName);
        return false;
    }
    std::unique_ptr<MapData>& kept = m_MapDataList[mapName];
    const bool isNew = !kept;
    if (isNew) {
        auto data = std::make_unique<MapData>();
        if (!(Platform::isPublishRes ? data->LoadFromZip(row->Logic) : data->LoadFromFile(row->Logic)))
            return false;
        data->m_LogicData.m_MapName = row->Name;
        PrepareNewGrid(mapName, data->m_LogicData);
        kept = std::move(data);
    }
    m_Data = kept.get();
    MapName = mapName;
    return isNew;
}

// The file has the servers' rows. A cloud device never walks into a jump by chance.
void Map::PrepareNewGrid(const std::string& mapName, MapLogicData& grid) const
{
    if (CloudMode::CloudClient)
        for (const JumpDB* jump : JumpConfig::Instance().Data())
            if (jump->from_map == mapName)
                for (int32_t x = 0; x <= int32_t(jump->from_width); ++x)
                    for (int32_t y = 0; y <= int32_t(jump->from_height); ++y)
                        grid.SetTileType(int32_t(jump->from_left) + x, int32_t(jump->from_top) + y,
                                         eTilePropType::Forbid);
    grid.ReverseTileZ();
}

void Map::Update()
{
    m_SceneLoader->Update();
}

void Map::OnExitGame()
{
    m_SceneLoader->ClearDynamicLoadObjs();
    m_SceneLoader->UnloadScene();
    MapName.clear();
    m_Data = nullptr;
}

void Map::SetSceneActive(bool on)
{
    for (const char* name : {SceneLoader::kSceneRootName, SceneLoader::kSceneEffectRootName, "ScenePersistent"})
        if (const GameObject* root = engine::World::The().Find(name))
            for (size_t i = 0; i < root->ChildCount(); ++i)
                root->Child(i)->SetActive(on);
}

// ---- Tiles

bool Map::IsTileType(int32_t tx, int32_t tz, uint32_t type) const
{
    if (m_Data && m_Data->m_LogicData.IsTileType(tx, tz, type))
        return true;
    if (type == eTilePropType::DickPro) { // one digs in what blocks the way inside of a mine
        const ServerTile tile = ToServer({tx, tz});
        return m_Data && m_Regions->IsInDigRegion(tile.x, tile.y) &&
               m_Data->m_LogicData.IsTileType(tx, tz, eTilePropType::Forbid);
    }
    return type == eTilePropType::Forbid && RolesBlock && DynamicTileData.IsForbid({tx, tz});
}

bool Map::IsTerrainForbid(Tile tile) const
{
    return !m_Data || (m_Data->m_LogicData.IsForbid(tile) &&
                       !m_Data->m_LogicData.IsTileType(tile.x, tile.z, eTilePropType::Penetrable));
}

bool Map::IsMForbid(Tile tile) const
{
    return !m_Data || !m_Data->m_LogicData.CheckXZ(tile.x, tile.z) ||
           m_Data->m_LogicData.IsTileType(tile.x, tile.z, eTilePropType::MagicForid);
}

void Map::SetIngroForbidPro(Tile tile, bool penetrable)
{
    SetBits(tile, eTilePropType::Penetrable, penetrable);
}

void Map::SetNpcPoint(Tile tile, bool taken)
{
    SetBits(tile, eTilePropType::NpcPoint, taken);
}

void Map::SetBits(Tile tile, uint32_t type, bool on)
{
    if (!m_Data)
        return;
    ++m_GroundVersion;
    if (on)
        m_Data->m_LogicData.AddTileType(tile.x, tile.z, type);
    else
        m_Data->m_LogicData.DelTileType(tile.x, tile.z, type);
}

bool Map::IsNPCPoint(Tile tile) const
{
    return m_Data && m_Data->m_LogicData.IsTileType(tile.x, tile.z, eTilePropType::NpcPoint);
}

Tile Map::FindNearest(Tile tile, int32_t distance) const
{
    for (int32_t i = 1; i <= distance; ++i) {
        for (int32_t j = -i; j <= i; ++j)
            for (const Tile near : {tile + Tile{j, -i}, tile + Tile{j, i}})
                if (!IsForbid(near))
                    return near;
        for (int32_t k = -i + 1; k < i; ++k)
            for (const Tile near : {tile + Tile{-i, k}, tile + Tile{i, k}})
                if (!IsForbid(near))
                    return near;
    }
    return Tile::invalid;
}

Tile Map::FindNearestLine(Tile tile, Tile start) const
{
    if (GetLogicWidth() <= 0 || GetLogicHeight() <= 0)
        return Tile::invalid;
    tile = {std::clamp(tile.x, 0, GetLogicWidth() - 1), std::clamp(tile.z, 0, GetLogicHeight() - 1)};
    Tile hit;
    return BresenhamTest(tile, start, [this](Tile at) { return IsNotForbid(at); }, hit) ? hit : Tile::invalid;
}

// ---- Places

Tile Map::WorldToTile(const glm::vec3& position) const
{
    return m_Data ? m_Data->WorldPosToTile(position) : Tile::zero;
}

glm::vec3 Map::TileToWorld(Tile tile, bool rayCastY) const
{
    if (!m_Data)
        return glm::vec3(0);
    glm::vec3 position = m_Data->TileToWorldPos(tile);
    if (rayCastY) {
        glm::vec3 above = position + glm::vec3(0, 1000, 0);
        if (SceneExpandUtil::RaycastTerrain(above, 2000))
            position = above;
    }
    return position;
}

glm::vec3 Map::WorldToTileCenter(const glm::vec3& position) const
{
    return m_Data ? m_Data->TileToWorldPos(WorldToTile(position), position.y) : position;
}

float Map::GetLogicHeight(Tile tile) const
{
    if (!m_Data || tile == Tile::invalid)
        return 0;
    const size_t index = size_t(int64_t(tile.x) + int64_t(tile.z) * GetLogicWidth());
    return index < m_Data->m_LogicHeightList.size() ? m_Data->m_LogicHeightList[index] : 0;
}

// ---- The ground before the scene's own is there

void Map::ShowDefaultTerrain()
{
    if (!m_TerrainCollider) {
        m_TerrainCollider = GameObject::Create("TerrainCollider");
        m_TerrainCollider->KeepAcrossScenes();
        m_TerrainCollider->layer = int(eLayer::Terrain);
        m_TerrainCollider->Place().SetPosition({5000, 0, 5000});
        m_TerrainCollider->Add<engine::Collider>()->size = {10000, 1, 10000};
    }
    m_TerrainCollider->SetActive(true);
}

void Map::DisableDefaultTerrain()
{
    if (m_TerrainCollider)
        m_TerrainCollider->SetActive(false);
    ShowCacheTerrain(false);
}

bool Map::IsDefaultTerrainActive() const
{
    return m_TerrainCollider && m_TerrainCollider->IsActive();
}

bool Map::NeedCache() const
{
    return m_CacheMapList &&
           (m_CacheMapList->empty() || std::ranges::find(*m_CacheMapList, MapName) != m_CacheMapList->end());
}

void Map::ShowCacheTerrain(bool on)
{
    for (const engine::Ref<GameObject>& object : {m_CacheTerrain, m_CacheTerrainLight})
        if (object)
            object->SetActive(on);
}

void Map::LoadCacheTerrain()
{
    if (!NeedCache() || !m_Data || m_Data->m_TerrainCount >= 2 || !IsDefaultTerrainActive())
        return;
    const std::string key = SceneFile.substr(0, SceneFile.rfind('.'));
    if (const auto known = m_CacheTerrainList.find(key); known != m_CacheTerrainList.end() && known->second) {
        m_CacheTerrain = known->second;
        ShowCacheTerrain(true);
        return;
    }
    ResourceManager& resources = ResourceManager::Instance();
    if (!m_CacheTerrainLoading.empty())
        resources.UnLoadAsset<GameObject>(m_CacheTerrainLoading, {this, &Map::OnTerrainObjLoaded});
    m_CacheTerrainLoading = key;
    if (key.size() > 1)
        m_CacheTerrainLoading[1] = '4';
    resources.LoadAssetAsync<GameObject>(m_CacheTerrainLoading, {this, &Map::OnTerrainObjLoaded});
}

void Map::OnTerrainObjLoaded(std::string, GameObject* terrain)
{
    m_CacheTerrainLoading.clear();
    const std::string key = SceneFile.substr(0, SceneFile.rfind('.'));
    if (!terrain)
        return;
    if (m_CacheTerrainList[key])
        return ResourceManager::Instance().Destroy(terrain);
    m_CacheTerrainList[key] = m_CacheTerrain = terrain;
    terrain->KeepAcrossScenes();
    terrain->SetLayerOfAll(int(eLayer::TransparentFX));
    terrain->SetActive(false);
    if (m_CacheTerrainLight)
        return;
    m_CacheTerrainLight = GameObject::Create("CacheTerrainLight");
    m_CacheTerrainLight->KeepAcrossScenes();
    m_CacheTerrainLight->Place().SetEulerDegrees({40, -30, 0});
    m_CacheTerrainLight->Add<engine::Light>()->layers = uint32_t(LayerUtil::LayerToMask(eLayer::TransparentFX));
}
