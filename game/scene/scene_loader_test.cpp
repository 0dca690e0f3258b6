// Scenery that comes and goes around someone who walks, and maps that follow each other quickly.
#include "game/scene/scene_loader.h"

#include "game/data/map_tables.h"
#include "game/resources/resource_manager.h"
#include "game/resources/testing/device_with_bundles.h"
#include "game/scene/main_camera.h"
#include "game/scene/map.h"
#include "game/scene/scene_player.h"
#include "game/scene/testing/map_pack.h"
#include "game/util/files/path_utility.h"
#include "game/util/layer_util.h"
#include "sample/content/model_file.h"

#include "engine/assets/scenes.h"
#include "engine/gfx/picture.h"
#include "engine/world/scenery.h"

#include <functional>

using engine::GameObject;

namespace {

constexpr int32_t kSize = 400, kStep = 10; // tiles; a tree on every tenth

struct Walker : ScenePlayer {
    Tile tile{50, 50};
    bool walks = false;

    Walker() { EnterScene(); }
    glm::vec3 ScenePosition() const override { return {float(tile.x) + 0.5f, 0, float(tile.z) + 0.5f}; }
    Tile SceneTile() const override { return tile; }
    bool IsMoving() const override { return walks; }
};

std::string Scenery(int layer)
{
    sample::ModelFile file;
    const int root = file.AddNode("Thing");
    file.Extras(root)["layer"] = layer;
    sample::Solid shape;
    shape.Block(glm::vec3(0), glm::vec3(1), glm::vec3(1));
    file.Draw(root, shape, {.shader = "Scene/rjSceneObj"});
    return file.Bytes();
}

std::string Scene(int lightMaps)
{
    sample::ModelFile file;
    const int root = file.AddNode("Scene");
    file.AddComponent(root, "SceneryLook", {{"lightMaps", lightMaps}});
    file.AddComponent(file.AddNode("Preview", root), "Camera");
    const int windows = file.AddNode("Windows", root);
    file.Extras(windows)["layer"] = int(eLayer::UI);
    file.AddComponent(windows, "Camera");
    return file.Bytes();
}

class Scenes : public DeviceWithBundles {
protected:
    static constexpr const char *kGround = "0100000001", *kTree = "0200000001", *kMissing = "0200000009";

    Scenes()
    {
        MapDBMgr::Instance().Clear();
        AddBundle("00/a.enc", {{"0000000101.scene", Scene(1)}});
        AddBundle("00/b.enc", {{"0000000201.scene", Scene(5)}});
        AddBundle("01/a.enc", {{"0100000001.prefab", Scenery(int(eLayer::Terrain))}});
        AddBundle("02/a.enc", {{"0200000001.prefab", Scenery(int(eLayer::SceneObj))}});
        MapData town;
        town.m_SceneFile = "0000000101";
        town.m_DynamicSceneObjs = {Thing("1000", kGround, {0, 0})};
        for (int32_t x = 0; x < kSize; x += kStep)
            for (int32_t z = 0; z < kSize; z += kStep)
                town.m_DynamicSceneObjs.push_back(Thing("tree", kTree, {x, z}));
        town.m_DynamicSceneObjs.push_back(Thing("lost", kMissing, {51, 51}));
        town.m_DynamicSceneObjs.push_back(Thing("nameless", "x", {52, 52}));
        AddMap(1, "town", town);

        MapData field;
        field.m_SceneFile = "0000000201";
        for (int32_t i = 0; i < 4; ++i)
            field.m_DynamicSceneObjs.push_back(
                Thing(std::to_string(1000 * (i + 1)), kGround, {i % 2 * 100, i / 2 * 100}));
        field.m_DynamicSceneObjs.push_back(Thing("tree", kTree, {50, 50}));
        AddMap(2, "field", field);

        MapData camp; // a place of its own in the town's scene
        camp.m_SceneFile = "0000000101";
        camp.m_DynamicSceneObjs = {Thing("1000", kGround, {0, 0}), Thing("tree", kTree, {50, 50})};
        AddMap(3, "camp", camp);
        EXPECT_TRUE(m_pack.Install());
        Start();
        m_map = std::make_unique<Map>();
        Loader().SetInGame(true);
    }

    static DynamicSceneObj Thing(const std::string& name, std::string_view id, Tile tile)
    {
        DynamicSceneObj thing;
        thing.name = name;
        thing.prefab = fmt::format("Assets/{}.prefab", id);
        thing.position = {float(tile.x) + 0.5f, 0, float(tile.z) + 0.5f};
        return thing;
    }
    void AddMap(uint16_t id, const char* name, MapData& data)
    {
        data.m_LogicData = MapLogicData(kSize, kSize);
        m_pack.Add(name, data);
        KnowMap(id, name, name);
    }

    SceneLoader& Loader() { return m_map->Loader(); }
    void Play(int frames)
    {
        for (int i = 0; i < frames; ++i) {
            Frames(1);
            m_map->Update();
        }
    }
    void Enter(const char* map)
    {
        ASSERT_TRUE(m_map->LoadMap(map));
        for (int i = 0; i < 500 && (Loader().IsLoadingScene() || i < 5 || Loader().PendingCount()); ++i)
            Play(1);
        Play(5);
        EXPECT_FALSE(Loader().IsLoadingScene());
        EXPECT_EQ(Loader().PendingCount(), 0);
    }
    static size_t TreesAround(Tile tile, int32_t reach)
    {
        size_t count = 0;
        for (int32_t x = 0; x < kSize; x += kStep)
            for (int32_t z = 0; z < kSize; z += kStep)
                count += tile.Distance({x, z}) <= reach;
        return count;
    }
    static size_t Requests()
    {
        size_t count = 0;
        for (const auto& [name, row] : AssetInfoDataPool::Instance().Data())
            count += Modules::Bundle()->GetAssetRequest(name) || Modules::Bundle()->GetSceneRequest(name);
        return count;
    }
    static size_t Objects()
    {
        std::vector<engine::ModelRenderer*> renderers;
        for (size_t i = 0; i < engine::World::The().RootCount(); ++i)
            engine::World::The().Root(i)->GetAll(renderers);
        return renderers.size() + engine::World::The().RootCount() * 1000;
    }

    const DoorFilled<void()> m_heights{SceneLoader::RefreshRolesHeight, [] {}};
    const DoorFilled<void()> m_effects{SceneLoader::UpdateMagicHeight, [] {}};
    const DoorFilled<void()> m_failures{SceneLoader::LoadingFailed, [this] { ++m_failed; }};
    const DoorFilled<void()> m_roles{Map::UpdateRolePos, [] {}};
    int m_failed = 0;
    MapPack m_pack;
    Walker m_walker;
    std::unique_ptr<Map> m_map;
};

TEST_F(Scenes, SceneryIsThereAroundThePlayerAndNowhereElse)
{
    Enter("town");
    EXPECT_EQ(Loader().LoadedCount(), 1 + TreesAround(m_walker.tile, 25));
    EXPECT_FALSE(m_map->IsDefaultTerrainActive());

    m_walker.tile = {300, 300}; // far away at once
    Play(60);
    EXPECT_EQ(Loader().LoadedCount(), 1 + TreesAround(m_walker.tile, 25));

    // On the way everything near is there before he comes.
    m_walker.walks = true;
    for (int32_t x = 300; x > 100; --x) {
        m_walker.tile = {x, 300};
        Play(12); // a step takes 240 ms
        size_t near = 0;
        for (size_t i = 0; i < Loader().SceneGO()->ChildCount(); ++i) {
            const glm::vec3 at = Loader().SceneGO()->Child(i)->Place().Position();
            near += i > 0 && m_walker.tile.Distance(Tile{int32_t(at.x), int32_t(at.z)}) <= 20;
        }
        EXPECT_EQ(near, TreesAround(m_walker.tile, 20)) << x;
    }
    m_walker.walks = false;
    Play(60);
    EXPECT_EQ(Loader().LoadedCount(), 1 + TreesAround(m_walker.tile, 25));
}

TEST_F(Scenes, TheLastChangeOfMapsWins)
{
    for (int frames = 0; frames < 12; ++frames) {
        SCOPED_TRACE(frames);
        ASSERT_TRUE(m_map->LoadMap("town"));
        Play(frames);
        ASSERT_TRUE(m_map->LoadMap("field"));
        Play(frames);
        ASSERT_TRUE(m_map->LoadMap("town"));
        Play(frames);
        Enter("field");
        EXPECT_TRUE(engine::Scenes::IsLoaded("0000000201"));
        EXPECT_FALSE(engine::Scenes::IsLoaded("0000000101"));
        EXPECT_FALSE(Modules::Bundle()->GetSceneRequest("0000000101.scene"));
        EXPECT_EQ(Loader().LoadedCount(), 5u);
    }
    EXPECT_EQ(m_failed, 0);
}

TEST_F(Scenes, TenChangesLeaveNothingBehind)
{
    Enter("town");
    Enter("field");
    Enter("town");
    const size_t objects = Objects(), requests = Requests();
    for (int i = 0; i < 10; ++i) {
        Enter("field");
        Enter("town");
    }
    EXPECT_EQ(Objects(), objects);
    EXPECT_EQ(Requests(), requests);
    m_map->OnExitGame();
    Frames(5);
    EXPECT_EQ(Requests(), 0u);
}

TEST_F(Scenes, AKeptMapComesBackWithoutLoading)
{
    m_map->m_CacheMapList.emplace();
    Enter("town");
    const GameObject* tree = Loader().SceneGO()->Child(5);
    Enter("field");
    EXPECT_FALSE(tree->IsActiveInTree());
    Enter("town");
    EXPECT_TRUE(tree->IsActiveInTree());
    Enter("field");
    Loader().ClearCacheObj();
    Frames(5);
    EXPECT_EQ(Loader().LoadedCount(), 5u) << "the ground has the same names on both maps";
    std::vector<engine::ModelRenderer*> renderers;
    for (size_t i = 0; i < engine::World::The().RootCount(); ++i)
        engine::World::The().Root(i)->GetAll(renderers);
    EXPECT_EQ(renderers.size(), 5u);
}

TEST_F(Scenes, MapsMayShareAScene)
{
    m_map->m_CacheMapList.emplace();
    const size_t inTown = 1 + TreesAround(m_walker.tile, 25);
    for (const auto& [map, count] : {std::pair{"town", inTown}, {"camp", size_t(2)}, {"town", inTown}}) {
        Enter(map);
        EXPECT_EQ(Loader().LoadedCount(), count) << map;
    }
}

TEST_F(Scenes, CamerasThatCameWithItAreSwitchedOff)
{
    const NodeRef<MainCamera> camera = Node::Make<MainCamera>();
    camera->InitCamera();
    Loader().LevelWasLoaded = [&] { camera->OnLevelWasLoaded(); };
    Enter("town");
    EXPECT_FALSE(Loader().SceneGO()->Find("Preview")->IsActive());
    EXPECT_TRUE(Loader().SceneGO()->Find("Windows")->IsActive());
    EXPECT_TRUE(camera->go()->IsActive());
    camera->Destroy();
}

TEST_F(Scenes, ASceneThatCantBeReadIsTold)
{
    Enter("field");
    const auto load = [this](const char* scene) {
        m_map->Data()->m_SceneFile = scene;
        m_map->OnExitGame();
        m_failed = 0;
        ASSERT_TRUE(m_map->LoadMap("field"));
        for (int i = 0; i < 500 && !m_failed; ++i)
            Play(1);
        EXPECT_EQ(m_failed, 1) << scene;
        EXPECT_FALSE(Loader().IsLoadingScene());
    };
    load("0000000999"); // in no bundle
    load("short");
}

// ---- Light maps

class LightMaps : public DeviceWithBundles {
protected:
    static constexpr const char* kId = "0000000201";

    LightMaps()
    {
        Entries pictures;
        const std::string png = engine::Picture({2, 2}, {200, 180, 160, 255}).EncodePng();
        for (const char* name : {"0_comp_light", "0_comp_dir", "3_comp_light", "3_comp_dir", "12_comp_light"})
            pictures.emplace_back(fmt::format("00/000/00201/lightmap-{}", name), png);
        AddBundle("00/light.enc", pictures);
        Start();
        engine::Scenery::The().lightMaps.assign(20, {});
        m_maps.Begin(kId, true);
    }
    ~LightMaps() override
    {
        m_maps.End();
        engine::Scenery::The().Reset();
    }

    engine::ModelRenderer* Apply(int index)
    {
        auto* renderer = GameObject::Create("Thing")->Add<engine::ModelRenderer>();
        m_maps.Apply({{"Thing", index, {1, 1, 0, 0}}}, {renderer});
        return renderer;
    }
    static bool Has(size_t index) { return bool(engine::Scenery::The().lightMaps[index].colour); }

    SceneLightMaps m_maps;
};

TEST_F(LightMaps, ComeWithTheFirstUserAndGoWithTheLast)
{
    const engine::ModelRenderer *one = Apply(3), *two = Apply(3), *lost = Apply(7), *half = Apply(12),
                                *none = Apply(-1);
    EXPECT_FALSE(one->IsEnabled()) << "hidden until it can be lit";
    EXPECT_TRUE(lost->IsEnabled()) << "nobody has that map";
    EXPECT_TRUE(none->IsEnabled());
    RunUntil([&] { return one->IsEnabled() && half->IsEnabled(); });
    EXPECT_TRUE(two->IsEnabled());
    EXPECT_TRUE(Has(3));
    m_maps.Release({{"Thing", 3, {}}});
    EXPECT_TRUE(Has(3));
    m_maps.Release({{"Thing", 3, {}}});
    EXPECT_FALSE(Has(3));

    m_maps.LoadFirst();
    Apply(0);
    RunUntil([] { return Has(0); });
    m_maps.Release({{"Thing", 0, {}}});
    EXPECT_TRUE(Has(0)) << "the whole scene shares it";
    m_maps.End();
    EXPECT_FALSE(Has(0));
}

} // namespace
