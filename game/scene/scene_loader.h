// Loads the scene of a map, and lets its scenery come and go around the player: pieces of the ground within 150 tiles,
// everything else within the distance that one sees. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/scene/object_zone.h"
#include "game/scene/scene_light_maps.h"

#include "engine/core/game_object.h"
#include "engine/core/routine.h"
#include "engine/world/model_renderer.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class Map;
class SceneAssetRequest;

class SceneLoader {
public:
    static constexpr const char* kSceneRootName = "Scene";
    static constexpr const char* kSceneEffectRootName = "SceneEffect";

    explicit SceneLoader(Map& map) : m_Map(map) {}
    ~SceneLoader();

    // A path whose last part is the scene's id. A later call overtakes an earlier one.
    void LoadScene(const std::string& path);
    bool IsLoadingScene() const { return m_LoadingScene; }
    const std::string& SceneName() const { return m_SceneName; }
    void UnloadScene();
    // Scenes outside of the game get no scenery.
    void SetInGame(bool inGame) { m_IsInGame = inGame; }

    void Update();
    void ClearDynamicLoadObjs();
    void ClearCacheObj();                     // what other scenes left for a return
    static inline bool s_keepsScenery = true; // for one; whoever looks for a fault may do without

    bool IsFogMap() const;                                  // has fog whatever the player wants
    static int32_t GetViewDistance(std::string_view scene); // in tiles
    engine::GameObject* SceneGO() const { return m_SceneGO.Get(); }

    // How much is there, and how much is on its way.
    size_t LoadedCount() const;
    int PendingCount() const { return m_LoadingDynamicObjCount; }

    // Tells its manager that the scene stands.
    std::function<void()> LevelWasLoaded = [] {};

    // What others do when a scene or a piece of ground has come.
    static inline Door<void()> RefreshRolesHeight{"placing the roles on the ground"};
    static inline Door<void()> UpdateMagicHeight{"placing the effects on the ground"};
    static inline Door<void()> LoadingFailed{"the way back when a scene can't be loaded"};
    static inline Door<bool()> IsFogWanted{"whether the player wants fog"};

private:
    // One piece of scenery that is wanted or there.
    struct DynamicObjData {
        DynamicObjData(SceneLoader& loader, int32_t key) : loader(loader), key(key) {}
        void OnDynamicObjLoaded(std::string id, engine::GameObject* object);

        SceneLoader& loader;
        int32_t key;
        std::string resourceID;
        bool isLoading = false;
        engine::Ref<engine::GameObject> gameobj;
        std::vector<engine::Ref<engine::ModelRenderer>> renderers;
        std::vector<std::shared_ptr<engine::Material>> plainLooks; // while it is seen through
    };
    struct CacheObjData {
        engine::Ref<engine::GameObject> gameObject;
        std::string resourceID;
        double Timer = 0;
    };

    void OnBundle(const std::string& scene, int flag);
    engine::Routine LoadAsyncScene(std::string scene, std::shared_ptr<const uint32_t> last, uint32_t own);
    void Fail();
    static void GiveBack(SceneAssetRequest*& scene);
    void EnterLevel();
    void LoadDone();
    void PlaceObjects();

    void UpdateDynamicObjs();
    void UpdateDynamicObjsAppear(Tile player);
    bool IsTerrainLoading() const;
    void LoadNeedAppearObjs();
    void StartObject(int32_t key);
    void PutObject(DynamicObjData& data, engine::GameObject* object);
    void HandleOverLoad();
    void ReleaseNeedDisappearObjs();
    void UpdateSeeThrough();
    void SeeThrough(DynamicObjData& data, const glm::vec4* hit);
    void DropCached(bool onlyOld);

    Map& m_Map;
    bool m_IsInGame = false;
    std::string m_SceneName; // that is there or comes
    bool m_LoadingScene = false;
    SceneAssetRequest *m_Shown = nullptr, *m_Coming = nullptr;              // each holds its bundle
    std::shared_ptr<uint32_t> m_LoadNumber = std::make_shared<uint32_t>(0); // of the last load: earlier ones end
    engine::Ref<engine::GameObject> m_SceneGO;
    SceneLightMaps m_LightMaps;

    ObjectZone m_DynamicObjZone; // of this map: others may share its scene
    int32_t m_AoiRefreshArea = 25;
    std::vector<bool> m_Wanted; // by the object's place in the map's list
    std::vector<int32_t> m_Enters, m_DynamicTerrainList;
    std::vector<std::unique_ptr<DynamicObjData>> m_DynamicObjList; // likewise
    std::map<std::pair<std::string, int32_t>, CacheObjData> m_CacheObjList;

    bool m_Loading = false;               // a pass is due, or objects are on their way
    bool m_LoadingNeedAppearObjs = false; // what is wanted must be found out anew
    int m_LoadingDynamicObjCount = 0;
    uint32_t m_LastPass = 0; // game clock
    Tile m_OldTile = Tile::invalid;
    bool m_OldOcclude = false;
    glm::vec3 m_SeenThrough{0}; // where one sees through the scenery now
    double m_HeightTimer = 0;   // roles are placed once more then
};
