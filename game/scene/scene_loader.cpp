#include "game/scene/scene_loader.h"

#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/resources/resource_manager.h"
#include "game/resources/scene_request.h"
#include "game/scene/main_camera.h"
#include "game/scene/map.h"
#include "game/scene/map_regions.h"
#include "game/scene/scene_player.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/util/layer_util.h"

#include "engine/assets/bundle.h"
#include "engine/assets/scenes.h"
#include "engine/core/clock.h"
#include "engine/core/world.h"
#include "engine/world/scenery.h"

#include <algorithm>

using engine::GameObject;
using engine::ModelRenderer;

namespace {

constexpr int kMostPending = 100;
constexpr int32_t kTerrainDistance = 150, kFarMove = 24; // tiles
constexpr Tile kTerrainOffset{50, 50};                   // from a piece's corner to its middle
constexpr double kCacheTime = 600, kHeightDelay = 1;     // seconds
constexpr std::string_view kPrefab = ".prefab", kOcclude = "-occlude";
constexpr size_t kIdLength = 10;

bool IsOn(const GameObject& object, std::initializer_list<eLayer> layers)
{
    return std::ranges::any_of(layers, [&](eLayer layer) { return object.layer == int(layer); });
}

} // namespace

// ---- The scene

bool SceneLoader::IsFogMap() const
{
    return m_SceneName == "0000000121" || m_SceneName == "0000000122" || m_SceneName == "0000000123";
}

int32_t SceneLoader::GetViewDistance(std::string_view scene)
{
    return scene == "0000000067" ? 50 : 25;
}

SceneLoader::~SceneLoader()
{
    ClearDynamicLoadObjs();
    UnloadScene();
}

void SceneLoader::LoadScene(const std::string& path)
{
    m_LoadingNeedAppearObjs = false;
    m_LoadingScene = true;
    m_OldTile = Tile::invalid;
    ClearDynamicLoadObjs();
    const std::string file = path.substr(path.rfind('/') + 1), scene = file.substr(0, file.rfind('.'));
    if (!m_SceneName.empty())
        m_AoiRefreshArea = GetViewDistance(scene);
    m_SceneName = scene;
    ++*m_LoadNumber;
    GiveBack(m_Coming);
    if (CloudMode::CloudUnRenderImages && engine::Scenes::IsLoaded(scene))
        return EnterLevel();
    m_Coming = ResourceManager::Instance().LoadScene(scene, false,
                                                     [this](const std::string& id, int flag) { OnBundle(id, flag); });
    if (!m_Coming)
        Fail();
}

void SceneLoader::GiveBack(SceneAssetRequest*& scene)
{
    BundleModule* bundles = Modules::Bundle();
    if (SceneAssetRequest* request = std::exchange(scene, nullptr); request && bundles) {
        request->ClearCompleted();
        bundles->UnloadScene(request);
    }
}

void SceneLoader::OnBundle(const std::string& scene, int flag)
{
    constexpr int kFailed = 2;
    if (flag == kFailed)
        return Fail();
    engine::World::The().Host().StartRoutine(LoadAsyncScene(scene, m_LoadNumber, *m_LoadNumber));
}

void SceneLoader::Fail()
{
    CDebug::LogError("资源读取失败：{}", m_SceneName);
    UnloadScene();
    LoadingFailed();
}

engine::Routine SceneLoader::LoadAsyncScene(std::string scene, std::shared_ptr<const uint32_t> last, uint32_t own)
{
    const std::shared_ptr<engine::SceneLoad> load = engine::Scenes::Load(scene, false);
    while (!load->IsDone())
        co_await engine::NextFrame();
    if (*last != own) // another one is wanted, or nobody is there any more
        co_return;
    if (!load->error.empty()) {
        Fail();
        co_return;
    }
    if (engine::Scenery::The().lightMaps.empty() && !CloudMode::CloudUnRenderImages)
        CDebug::LogError("LightMap加载失败:{}", scene);
    if (!m_IsInGame) {
        UnloadScene();
        co_return;
    }
    GiveBack(m_Shown);
    m_Shown = std::exchange(m_Coming, nullptr);
    EnterLevel();
}

void SceneLoader::UnloadScene()
{
    ++*m_LoadNumber;
    GiveBack(m_Coming);
    GiveBack(m_Shown);
    m_SceneName.clear();
    m_LoadingScene = false;
}

void SceneLoader::EnterLevel()
{
    m_LastPass = 0;
    m_Loading = m_LoadingNeedAppearObjs = true;
    LoadDone();
    if (!CloudMode::CloudUnRenderImages)
        m_Map.Regions().AddEffect();
    m_LoadingScene = false;
    if (!IsFogMap())
        engine::Scenery::The().fog.on = IsFogWanted();
    LevelWasLoaded();
}

void SceneLoader::LoadDone()
{
    RefreshRolesHeight();
    if (CloudMode::CloudUnRenderImages)
        return;
    m_SceneGO = engine::World::The().Find(kSceneRootName);
    if (!m_SceneGO) {
        CDebug::LogError("Scene节点不存在！{}", m_SceneName);
        return;
    }
    m_SceneGO->layer = int(eLayer::ShadowReceiver);
    PlaceObjects();
    m_LightMaps.Begin(m_SceneName, m_Map.Data() && m_Map.Data()->m_TerrainCount > 1);
    engine::Bundle::FreeUnusedAssets();
}

void SceneLoader::PlaceObjects()
{
    MapData* data = m_Map.Data();
    if (!data)
        return;
    std::vector<DynamicSceneObj>& objects = data->m_DynamicSceneObjs;
    m_Wanted.assign(objects.size(), false);
    m_DynamicObjList.clear();
    m_DynamicObjList.resize(objects.size());
    const glm::mat4& scene = m_SceneGO->Place().ToWorld();
    for (size_t i = 0; i < objects.size(); ++i) {
        objects[i].tile = m_Map.WorldToTile(glm::vec3(scene * glm::vec4(objects[i].position, 1)));
        if (i < data->m_TerrainCount)
            objects[i].tile = objects[i].tile + kTerrainOffset;
    }
    m_DynamicObjZone = {};
    for (size_t i = data->m_TerrainCount; i < objects.size(); ++i)
        m_DynamicObjZone.Enter(int32_t(i), objects[i].tile);
}

// ---- Coming and going

void SceneLoader::Update()
{
    if (CloudMode::CloudUnRenderImages || m_LoadingScene)
        return;
    UpdateDynamicObjs();
    UpdateSeeThrough();
    DropCached(true);
    if (m_HeightTimer > 0 && engine::Clock::GameTime() >= m_HeightTimer) {
        m_HeightTimer = 0;
        RefreshRolesHeight();
    }
}

void SceneLoader::UpdateDynamicObjs()
{
    const ScenePlayer* player = ScenePlayer::Self();
    if (!player || m_DynamicObjList.empty())
        return;
    const Tile tile = player->SceneTile();
    if (m_OldTile.Distance(tile) > kFarMove) {
        m_Loading = true;
        m_OldTile = tile;
        m_LastPass = 0;
    }
    const bool isWalking = player->IsMoving();
    if (!isWalking && !m_Loading && !m_LoadingNeedAppearObjs)
        return;
    if (isWalking || m_Loading) {
        m_LoadingNeedAppearObjs = true;
        if (!IsTerrainLoading()) {
            const uint32_t now = TimerManager::Instance().g_curTime;
            if (isWalking && now - m_LastPass < player->StepTime() * 10)
                return;
            m_LastPass = now;
        }
    }
    m_Loading |= !isWalking;
    UpdateDynamicObjsAppear(tile);
    if (IsTerrainLoading())
        return;
    LoadNeedAppearObjs();
    HandleOverLoad();
    ReleaseNeedDisappearObjs();
    if (!isWalking && m_LoadingDynamicObjCount == 0)
        m_LoadingNeedAppearObjs = false;
}

bool SceneLoader::IsTerrainLoading() const
{
    return std::ranges::any_of(m_DynamicTerrainList, [this](int32_t key) {
        return m_DynamicObjList[size_t(key)] && m_DynamicObjList[size_t(key)]->isLoading;
    });
}

void SceneLoader::UpdateDynamicObjsAppear(Tile player)
{
    for (const int32_t key : m_Enters)
        m_Wanted[size_t(key)] = false;
    m_Enters.clear();
    const MapData& data = *m_Map.Data();
    m_DynamicTerrainList.clear();
    for (uint32_t key = 0; key < data.m_TerrainCount && key < m_Wanted.size(); ++key) {
        m_Wanted[key] =
            data.m_TerrainCount == 1 || data.m_DynamicSceneObjs[key].tile.Distance(player) <= kTerrainDistance;
        if (m_Wanted[key])
            m_DynamicTerrainList.push_back(int32_t(key));
    }
    for (const int32_t key : m_DynamicTerrainList)
        StartObject(key);
    if (IsTerrainLoading()) { // everything else waits for the ground
        m_LastPass = 0;
        m_Loading = true;
        return;
    }
    m_Enters = m_DynamicObjZone.Refresh(player, m_AoiRefreshArea);
    for (const int32_t key : m_Enters)
        m_Wanted[size_t(key)] = true;
}

void SceneLoader::LoadNeedAppearObjs()
{
    for (size_t key = 0; key < m_Wanted.size() && m_LoadingDynamicObjCount < kMostPending; ++key)
        if (m_Wanted[key])
            StartObject(int32_t(key));
    m_Loading |= m_LoadingDynamicObjCount > 0;
}

// What has failed isn't asked for again until the player has been away.
void SceneLoader::StartObject(int32_t key)
{
    std::unique_ptr<DynamicObjData>& data = m_DynamicObjList[size_t(key)];
    if (data)
        return;
    data = std::make_unique<DynamicObjData>(*this, key);
    const std::string& path = m_Map.Data()->m_DynamicSceneObjs[size_t(key)].prefab;
    const size_t end = path.rfind(kPrefab);
    if (end == path.npos || end < kIdLength) {
        CDebug::LogError("物件不存在编号！{}", path);
        return;
    }
    data->resourceID = path.substr(end - kIdLength, kIdLength);
    if (const auto cached = m_CacheObjList.find({m_SceneName, key}); cached != m_CacheObjList.end()) {
        const CacheObjData kept = std::move(cached->second);
        m_CacheObjList.erase(cached);
        GameObject* const object = kept.gameObject.Get();
        if (object && kept.resourceID == data->resourceID) {
            object->SetActive(true);
            return PutObject(*data, object);
        }
        ResourceManager::Instance().Destroy(object); // of another map with this scene
    }
    data->isLoading = true;
    ++m_LoadingDynamicObjCount;
    ResourceManager::Instance().LoadAssetAsync<GameObject>(data->resourceID,
                                                           {data.get(), &DynamicObjData::OnDynamicObjLoaded});
}

void SceneLoader::DynamicObjData::OnDynamicObjLoaded(std::string, GameObject* object)
{
    --loader.m_LoadingDynamicObjCount;
    isLoading = false;
    if (object)
        loader.PutObject(*this, object);
}

void SceneLoader::PutObject(DynamicObjData& data, GameObject* object)
{
    if (!m_SceneGO)
        return ResourceManager::Instance().Destroy(object);
    const DynamicSceneObj& place = m_Map.Data()->m_DynamicSceneObjs[size_t(data.key)];
    object->SetParent(m_SceneGO.Get());
    object->Place().SetPosition(place.position);
    object->Place().SetEulerDegrees(place.rotation);
    object->Place().SetScale(place.scale);
    std::vector<ModelRenderer*> renderers;
    object->GetAll(renderers);
    data.renderers.assign(renderers.begin(), renderers.end());
    m_LightMaps.Apply(place.lightMaps, renderers);
    data.gameobj = object;

    const bool isGround =
        IsOn(*object, {eLayer::Terrain}) || std::ranges::any_of(place.lightMaps, [&](const auto& map) {
            const GameObject* child = object->Find(map.name, true);
            return child && IsOn(*child, {eLayer::Terrain});
        });
    if (!isGround)
        return;
    if (uint32_t(data.key) < m_Map.Data()->m_TerrainCount && m_Map.Data()->m_TerrainCount == 1)
        m_Map.DisableDefaultTerrain();
    object->layer = int(eLayer::Terrain);
    UpdateMagicHeight();
    if (!m_IsInGame)
        return;
    RefreshRolesHeight();
    m_HeightTimer = engine::Clock::GameTime() + kHeightDelay;
}

void SceneLoader::HandleOverLoad()
{
    if (!m_Loading || m_LoadingDynamicObjCount > 0)
        return;
    m_Loading = false;
    m_Map.DisableDefaultTerrain();
    m_LightMaps.LoadFirst();
    RefreshRolesHeight();
}

void SceneLoader::ReleaseNeedDisappearObjs()
{
    const MapData& data = *m_Map.Data();
    for (size_t key = 0; key < m_Wanted.size(); ++key) {
        std::unique_ptr<DynamicObjData>& object = m_DynamicObjList[key];
        if (m_Wanted[key] || !object)
            continue;
        if (object->isLoading) {
            ResourceManager::Instance().UnLoadAsset<GameObject>(object->resourceID,
                                                                {object.get(), &DynamicObjData::OnDynamicObjLoaded});
            --m_LoadingDynamicObjCount;
        } else if (object->gameobj) {
            if (IsOn(*object->gameobj, {eLayer::Terrain}) && data.m_TerrainCount < 2)
                continue;
            ResourceManager::Instance().Destroy(object->gameobj.Get());
            m_LightMaps.Release(data.m_DynamicSceneObjs[key].lightMaps);
        }
        object.reset();
    }
}

void SceneLoader::ClearDynamicLoadObjs()
{
    const bool keeps = s_keepsScenery && m_Map.NeedCache();
    for (std::unique_ptr<DynamicObjData>& object : m_DynamicObjList) {
        if (!object)
            continue;
        GameObject* shown = object->gameobj.Get();
        if (object->isLoading) {
            ResourceManager::Instance().UnLoadAsset<GameObject>(object->resourceID,
                                                                {object.get(), &DynamicObjData::OnDynamicObjLoaded});
        } else if (shown && keeps) {
            SeeThrough(*object, nullptr);
            shown->SetParent(nullptr);
            shown->KeepAcrossScenes();
            shown->SetActive(false);
            m_CacheObjList[{m_SceneName, object->key}] = {shown, object->resourceID, engine::Clock::GameTime()};
        } else if (shown) {
            ResourceManager::Instance().Destroy(shown);
        }
    }
    m_DynamicObjList.clear();
    m_Wanted.clear();
    m_Enters.clear();
    m_DynamicTerrainList.clear();
    m_LoadingDynamicObjCount = 0;
    m_LightMaps.End();
}

// Those that stayed too long, or all that don't belong here.
void SceneLoader::DropCached(bool onlyOld)
{
    const double now = engine::Clock::GameTime();
    std::erase_if(m_CacheObjList, [&](const auto& entry) {
        const auto& [key, cached] = entry;
        if (key.first == m_SceneName || (onlyOld && now - cached.Timer <= kCacheTime))
            return false;
        ResourceManager::Instance().Destroy(cached.gameObject.Get());
        return true;
    });
}

void SceneLoader::ClearCacheObj()
{
    DropCached(false);
}

size_t SceneLoader::LoadedCount() const
{
    return size_t(std::ranges::count_if(m_DynamicObjList, [](const auto& one) { return one && one->gameobj; }));
}

// ---- Scenery that one sees through

void SceneLoader::UpdateSeeThrough()
{
    const ScenePlayer* player = ScenePlayer::Self();
    const MainCamera* camera = MainCamera::Current();
    if (!GameStatus::Instance().m_NewOcclude && std::exchange(m_OldOcclude, false))
        for (const auto& object : m_DynamicObjList) // from now on it is the player again who is seen through it
            if (object && !object->plainLooks.empty())
                SeeThrough(*object, nullptr);
    if (!GameStatus::Instance().m_NewOcclude || !player || !camera ||
        (!player->IsMoving() && camera->GetOcclude() == m_OldOcclude && camera->GetOccludeHitPoint() == m_SeenThrough))
        return;
    m_OldOcclude = camera->GetOcclude();
    m_SeenThrough = camera->GetOccludeHitPoint();
    const glm::vec4 hit(m_OldOcclude ? camera->GetOccludeHitPoint() : glm::vec3(0), 0);
    const Tile self = player->SceneTile();
    const auto side = [&](Tile tile) { return int(Direction8::GetDirectionByOffset(self - tile)); };
    const int hitSide = side(m_Map.WorldToTile(glm::vec3(hit)));
    for (size_t key = 0; key < m_DynamicObjList.size(); ++key) {
        DynamicObjData* object = m_DynamicObjList[key].get();
        if (!object || !m_Wanted[key] || !object->gameobj ||
            !IsOn(*object->gameobj, {eLayer::SceneObj, eLayer::SceneObjRealTime}))
            continue;
        const int turn = (hitSide - side(m_Map.Data()->m_DynamicSceneObjs[key].tile) + 8) % 8;
        if (turn < 3 || turn > 5) // else it lies behind him
            SeeThrough(*object, m_OldOcclude ? &hit : nullptr);
    }
}

// Materials are shared by all copies of a model, so what is seen through gets its own.
void SceneLoader::SeeThrough(DynamicObjData& data, const glm::vec4* hit)
{
    if (!hit) {
        for (size_t i = 0; i < data.plainLooks.size(); ++i)
            if (data.renderers[i] && data.plainLooks[i])
                data.renderers[i]->SetMaterial(0, data.plainLooks[i]);
        data.plainLooks.clear();
        return;
    }
    const bool isNew = data.plainLooks.empty();
    data.plainLooks.resize(data.renderers.size());
    for (size_t i = 0; i < data.renderers.size(); ++i) {
        ModelRenderer* renderer = data.renderers[i].Get();
        const std::shared_ptr<engine::Material> look = renderer ? renderer->FirstMaterial() : nullptr;
        if (!look || look->Shader().find("rjSceneObj") == std::string::npos)
            continue;
        if (isNew) {
            data.plainLooks[i] = look;
            const std::shared_ptr<engine::Material> own = look->Clone();
            own->SetShader(look->Shader() + std::string(kOcclude));
            renderer->SetMaterial(0, own);
        }
        renderer->FirstMaterial()->Set("_HitPos", *hit);
    }
}
