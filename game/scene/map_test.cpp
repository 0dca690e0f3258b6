#include "game/scene/map.h"

#include "common/archive.h"
#include "common/file.h"
#include "game/data/map_tables.h"
#include "game/scene/auto_find_path.h"
#include "game/scene/map_layer.h"
#include "game/scene/map_load_data.h"
#include "game/scene/map_regions.h"
#include "game/scene/scene_loader.h"
#include "game/scene/search_path.h"
#include "game/scene/testing/map_pack.h"
#include "game/util/files/path_utility.h"

#include "engine/core/world.h"
#include "engine/ui/box.h"

#include <gtest/gtest.h>
#include <pugixml.hpp>

#include <filesystem>

using enum eDirection8;

TEST(Tiles, DirectionsAndDistances)
{
    struct Case {
        ServerTile to;
        eDirection8 direction;
    };
    for (const auto& [to, direction] : {Case{{0, 0}, Up},
                                        {{1, 2}, RightDown},
                                        {{1, 3}, Down},
                                        {{-3, 1}, Left},
                                        {{-1, 1}, LeftDown},
                                        {{2, -2}, RightUp},
                                        {{0, 5}, Down},
                                        {{-2, -2}, LeftUp}})
        EXPECT_EQ(Direction8::GetServerDirection({0, 0}, to), int(direction)) << to.x << " " << to.y;
    EXPECT_EQ(Direction8::GetDirectionByOffset(Tile{0, 1}), Up);
    EXPECT_EQ(Direction8::GetDirectionByOffset(1, -0.1f), Right);
    EXPECT_EQ(Direction8::GetDirectionByOffset(0, 0), Right);
    EXPECT_EQ(Direction8::GetDirectionByAngle(-30), RightDown);
    EXPECT_EQ(Direction8::GetDirectionByAngle(720), Right);
    EXPECT_EQ(Direction8::GetOppositeDirection(eDirection8(77)), Max);

    EXPECT_EQ((Tile{0, 0}.GetTileInDistance({10, 4}, 5)), (Tile{5, 2}));
    EXPECT_EQ((Tile{0, 0}.GetTileInDistance({3, -9}, 3)), (Tile{1, -3}));
    EXPECT_EQ((Tile{0, 0}.GetTileInDistance({4, 4}, 0)), (Tile{0, 0}));
}

// A town of open ground with a wall that has one gap, and what the files hold beside it.
class Maps : public testing::Test {
protected:
    static constexpr int32_t kSize = 60, kWallRow = 30, kGap = 50; // the row as the server counts it

    Maps()
    {
        std::filesystem::remove_all(PathUtility::GetResource3DPath("Map.dz"));
        MapDBMgr::Instance().Clear();
        JumpConfig::Instance().Clear();
        KnowMap(1, "town", "town_logic");
        m_Data.m_SceneFile = "\\1000000101";
        m_Data.m_LogicData = MapLogicData(kSize, kSize);
        for (int32_t x = 0; x < kSize; ++x)
            if (x != kGap)
                m_Data.m_LogicData.SetTileType(x, kWallRow, eTilePropType::Forbid | eTilePropType::MagicForid);
        m_Data.m_LogicData.SetTileMaterial(2, 0, eTileMaterial::Water);
        m_Data.m_Sounds = {{"Sound/river", {4, 5}, 12, true}};
        m_Data.m_LogicHeightList.assign(kSize * kSize, 0.5f);
        m_Data.m_DynamicSceneObjs.resize(3);
        m_Data.m_DynamicSceneObjs[0].name = "1000";
        m_Data.m_DynamicSceneObjs[1].name = "2000";
        m_Data.m_DynamicSceneObjs[2].name = "willow";
    }

    static void Pack(std::string_view name, std::string_view map, std::string_view logic)
    {
        MapPack pack;
        pack.Add(name, map, logic);
        ASSERT_TRUE(pack.Install());
    }
    void PackTown()
    {
        AddNavigationPoints(m_Data);
        Pack("town_logic", m_Data.Bytes(), m_Data.m_LogicData.Bytes());
    }

    const DoorFilled<void()> m_NoScene{SceneLoader::LoadingFailed, [] {}}; // there are no bundles here
    MapData m_Data;
    Map m_Map;
};

TEST_F(Maps, FilesComeBackAsTheyWereWrittenAndRowsAreTurned)
{
    PackTown();
    ASSERT_TRUE(m_Map.LoadMap("town"));
    const MapData& read = *m_Map.Data();
    EXPECT_EQ(read.m_SceneFile, "1000000101");
    EXPECT_EQ(read.m_Sounds.at(0).SoundName, "Sound/river");
    EXPECT_EQ(read.m_TerrainCount, 2u);
    EXPECT_EQ(m_Map.GetLogicHeight(Tile{3, 3}), 0.5f);
    EXPECT_TRUE(m_Map.IsForbid(m_Map.ToClient({3, kWallRow})));
    EXPECT_FALSE(m_Map.IsForbid(m_Map.ToClient({kGap, kWallRow})));
    EXPECT_EQ(read.m_LogicData.GetTileMaterial(2, kSize - 1), eTileMaterial::Water);
    EXPECT_TRUE(m_Map.IsForbid({-1, 0}));
    EXPECT_TRUE(m_Map.IsMForbid({0, kSize}));

    std::filesystem::remove(PathUtility::GetResource3DPath("Map.dz"));
    m_Map.OnExitGame();
    EXPECT_TRUE(m_Map.LoadMap("town")) << "a map that was read stays";
    EXPECT_TRUE(m_Map.IsForbid(m_Map.ToClient({3, kWallRow}))) << "and is turned once";
}

TEST_F(Maps, ADamagedPackFailsAndLoadsOnceItIsRepaired)
{
    const std::string map = m_Data.Bytes(), logic = m_Data.m_LogicData.Bytes();
    const std::string cases[][2] = {
        {map.substr(0, map.size() / 2), logic},
        {map, logic.substr(0, logic.size() - 1)},
        {map, std::string("\xff\xff\xff\x7f\xff\xff\xff\x7f", 8)},
        {"", logic},
    };
    for (const auto& [badMap, badLogic] : cases) {
        Pack("town_logic", badMap, badLogic);
        EXPECT_FALSE(m_Map.LoadMap("town"));
        EXPECT_FALSE(m_Map.IsLoading());
        EXPECT_EQ(m_Map.MapName, "");
    }
    EXPECT_FALSE(m_Map.LoadMap("nowhere"));
    PackTown();
    EXPECT_TRUE(m_Map.LoadMap("town"));
}

TEST_F(Maps, WhoStandsWhereBlocks)
{
    PackTown();
    ASSERT_TRUE(m_Map.LoadMap("town"));
    const Tile tile{10, 10}, wall = m_Map.ToClient({10, kWallRow});
    m_Map.DynamicTileData.AddForbid(tile);
    m_Map.DynamicTileData.AddForbid(tile);
    m_Map.DynamicTileData.DelForbid(tile);
    EXPECT_FALSE(m_Map.IsForbid(tile)) << "a ghost walks through others";
    m_Map.RolesBlock = true;
    EXPECT_TRUE(m_Map.IsForbid(tile));
    EXPECT_FALSE(m_Map.IsTerrainForbid(tile));
    m_Map.DynamicTileData.DelForbid(tile);
    m_Map.DynamicTileData.DelForbid({1, 1});
    EXPECT_FALSE(m_Map.IsForbid(tile));

    m_Map.SetIngroForbidPro(wall, true);
    EXPECT_FALSE(m_Map.IsForbid(wall));
    m_Map.SetNpcPoint(wall, true);
    EXPECT_TRUE(m_Map.IsForbid(wall));

    EXPECT_EQ(m_Map.FindNearest(tile, 0), Tile::invalid);
    EXPECT_EQ(m_Map.FindNearest(tile, 1), (Tile{9, 9}));
    EXPECT_EQ(m_Map.FindNearestLine({-5, 10}, tile), (Tile{0, 10})) << "what lies outside is moved in";
    EXPECT_EQ(m_Map.FindNearestLine(m_Map.ToClient({10, kWallRow}), {10, 40}), m_Map.ToClient({10, kWallRow - 1}));
    EXPECT_EQ(m_Map.FindNearestLine(tile, tile), Tile::invalid);
}

TEST_F(Maps, WaysLeadRoundTheWallAndFar)
{
    PackTown();
    ASSERT_TRUE(m_Map.LoadMap("town"));
    const SearchPath search(m_Map);
    SearchPath::Path path;
    const auto isWalk = [&] {
        for (size_t i = 1; i < path.size(); ++i)
            if (path[i].Distance(path[i - 1]) != 1 || m_Map.IsForbid(path[i]))
                return false;
        return true;
    };

    EXPECT_FALSE(search.TrySearchPath({5, 5}, {5, 5}, 0, path, false));
    ASSERT_TRUE(search.TrySearchPath({5, 5}, {6, 6}, 0, path, false));
    EXPECT_EQ(path, (SearchPath::Path{{5, 5}, {6, 6}}));
    ASSERT_TRUE(search.TrySearchPath({5, 5}, {15, 5}, 3, path, false));
    EXPECT_EQ(path.back(), (Tile{12, 5})) << "near enough is there";

    const Tile below = m_Map.ToClient({4, kWallRow + 6}), above = m_Map.ToClient({4, kWallRow - 20});
    ASSERT_TRUE(search.TrySearchPath(below, above, 0, path, false));
    EXPECT_EQ(path.front(), below);
    EXPECT_EQ(path.back(), above);
    EXPECT_TRUE(isWalk());
    EXPECT_TRUE(std::ranges::count(path, m_Map.ToClient({kGap, kWallRow}))) << "the only gap";

    ASSERT_TRUE(search.TrySearchPath({10, 10}, m_Map.ToClient({10, kWallRow}), 0, path, false));
    EXPECT_EQ(path.back(), m_Map.ToClient({10, kWallRow + 1})) << "in front of what blocks";

    EXPECT_FALSE(search.SearchTilePath(below, above, path, 50, false));
    EXPECT_TRUE(isWalk()) << "towards it as far as the limit allows";
}

TEST_F(Maps, TouchingSafeZonesShareOneOutline)
{
    PackTown();
    const auto zone = [](uint32_t left, uint32_t top, uint32_t width, uint32_t height, uint8_t type = 1) {
        RegionInfoDB row;
        row.KeyName = "town";
        row.left = left, row.top = top, row.width = width, row.height = height, row.type = type;
        return row;
    };
    SafeRegionConfig& safe = SafeRegionConfig::Instance();
    const auto build = [&](std::initializer_list<RegionInfoDB> rows) {
        safe.Clear();
        for (const RegionInfoDB& row : rows)
            safe.OnItemLoadDone(*safe.New(row));
        m_Map.Regions().Build();
        std::vector<std::pair<int, int>> points;
        for (const RegionPointData& point : m_Map.Regions().SafePoints())
            points.emplace_back(point.Point.x, point.Point.y);
        std::ranges::sort(points);
        return points;
    };
    ASSERT_TRUE(m_Map.LoadMap("town"));
    using Points = std::vector<std::pair<int, int>>;
    EXPECT_EQ(build({zone(10, 10, 6, 2)}),
              (Points{{10, 10}, {10, 11}, {10, 12}, {13, 10}, {13, 12}, {16, 10}, {16, 11}, {16, 12}}));
    const Points merged = build({zone(10, 10, 6, 6), zone(16, 10, 6, 6)});
    EXPECT_FALSE(std::ranges::count(merged, std::pair(16, 13))) << "the edge between them isn't drawn";
    EXPECT_TRUE(std::ranges::count(merged, std::pair(16, 10)));
    EXPECT_TRUE(m_Map.Regions().InSafeZone(16, 13));
    EXPECT_FALSE(m_Map.Regions().InSafeZone(10, 10, true));
    EXPECT_EQ(build({zone(10, kWallRow, 0, 0)}), Points{}) << "nothing stands in a wall";
    EXPECT_EQ(build({zone(10, 10, 2, 2, 9)}), Points{}) << "no such shape";
    safe.Clear();
}

TEST(Regions, Shapes)
{
    struct Case {
        const char* name;
        SpecialRegion region;
        int32_t x, y;
        bool inside, proper, boundary, vertex;
    };
    const Square square{2, 2, 4, 4};
    const Diamond diamond{{10, 0}, {10, 4}};
    const Oval oval{{0, 0}, 4, 2};
    for (const Case& one : {
             Case{"corner of a square", {square}, 4, 4, true, false, true, true},
             {"its middle", {square}, 3, 3, true, true, false, false},
             {"diamond's side", {diamond}, 12, 2, true, false, true, true},
             {"diamond's edge", {diamond}, 11, 1, true, false, true, false},
             {"diamond's middle", {diamond}, 10, 2, true, true, false, false},
             {"outside of a diamond", {diamond}, 12, 3, false, false, false, false},
             {"end of an oval", {oval}, 4, 0, true, false, true, true},
             {"in an oval", {oval}, 3, 1, true, true, false, false},
             {"outside of an oval", {oval}, 2, 2, false, false, false, false},
         }) {
        SCOPED_TRACE(one.name);
        EXPECT_EQ(one.region.Contains(one.x, one.y), one.inside);
        EXPECT_EQ(one.region.Contains(one.x, one.y, true), one.proper);
        EXPECT_EQ(one.region.IsPointAtBoundary(one.x, one.y), one.boundary);
        EXPECT_EQ(one.region.IsPointAtVertex(one.x, one.y), one.vertex);
    }
    SpecialRegion region;
    region.SetDiamondRegion(5, 0, 3);
    region.SetOvalRegion(5, 5, 0, 2);
    EXPECT_EQ(region, SpecialRegion{}) << "what can't be changes nothing";

    EXPECT_EQ(CRegion({1, 1}, 3, 3), CRegion(0, 0, 4, 4));
    EXPECT_EQ(CRegion(0, 0, 9, 9).GetExRegions({3, 3, 5, 5}),
              (std::vector<CRegion>{{0, 0, 2, 9}, {6, 0, 9, 9}, {3, 0, 5, 2}, {3, 6, 5, 9}}));
}

TEST_F(Maps, TheWayOverSeveralMapsHasTheFewestJumps)
{
    PackTown();
    ASSERT_TRUE(m_Map.LoadMap("town"));
    const auto jump = [](const char* from, const char* to, uint32_t left, uint32_t top, uint32_t width) {
        JumpDB row;
        row.from_map = from, row.to_map = to, row.from_left = left, row.from_top = top, row.from_width = width;
        JumpConfig::Instance().Add(row);
    };
    jump("town", "field", kGap - 1, kWallRow, 3); // begins in the wall
    jump("field", "ferry", 1, 1, 0);
    jump("field", "town", 2, 2, 0);
    jump("town", "cave", 3, 3, 0);
    jump("cave", "field", 4, 4, 0);
    auto& route = AutoFindPathObject::Instance();
    route.Initialize();
    route.Initialize();
    EXPECT_FALSE(route.Find("town", "town", m_Map));
    EXPECT_FALSE(route.Find("ferry", "town", m_Map));
    ASSERT_TRUE(route.Find("town", "ferry", m_Map));
    EXPECT_EQ(route.GetTop().to_map, "field");
    EXPECT_EQ(route.GetTop().from_left, uint32_t(kGap)) << "its first open tile";
    route.Pop();
    EXPECT_EQ(route.GetTop().to_map, "ferry");
    route.Pop();
    EXPECT_TRUE(route.IsEmpty());
}

// ---- What makes maps

TEST(MapMaking, TilesThatNobodyReachesAreFilled)
{
    MapLogicData grid(4, 4);
    for (int32_t z = 0; z < 4; ++z)
        for (int32_t x = 0; x < 4; ++x)
            if (!(x == 0 && z == 0) && !(x == 2 && z >= 2))
                grid.SetTileType(x, z, eTilePropType::Forbid);
    grid.SetTileMaterial(0, 0, eTileMaterial::Grass);
    grid.CheckGridError("town");
    EXPECT_EQ(grid.GetTileType(0, 0), uint32_t(eTilePropType::Forbid)) << "without its ground";
    EXPECT_FALSE(grid.IsForbid({2, 2}));
    EXPECT_FALSE(grid.IsForbid({2, 3}));
}

TEST(MapMaking, EachCellHasAPointInItsLargestRegion)
{
    MapLogicData grid(23, 11);
    for (int32_t z = 0; z < 11; ++z) {
        for (int32_t x = 0; x < 11; ++x)
            grid.SetTileType(x, z, eTilePropType::Forbid);
        grid.SetTileType(13, z, eTilePropType::Forbid); // cuts two columns off
    }
    grid.SetTileType(10, 10, 0);
    MapGuildData points;
    points.GenerateGuildPoints(grid);
    EXPECT_EQ(points.m_SizeX, 3);
    EXPECT_EQ(points.m_SizeZ, 1);
    ASSERT_TRUE(points.GetGuildPoint({0, 0}) && points.GetGuildPoint({1, 0}) && points.GetGuildPoint({2, 0}));
    EXPECT_EQ(points.GetGuildPoint({0, 0})->m_Tile, (Tile{10, 10}));
    EXPECT_EQ(points.GetGuildPoint({1, 0})->m_Tile, (Tile{18, 5}));
    EXPECT_EQ(points.GetGuildPoint({0, 0})->m_LinkDistance[size_t(Right)], 0) << "no way";
    const float link = points.GetGuildPoint({1, 0})->m_LinkDistance[size_t(Right)];
    EXPECT_GE(link, 4);
    EXPECT_EQ(points.GetGuildPoint({2, 0})->m_LinkDistance[size_t(Left)], link);
}

TEST(MapMaking, PlacedObjectsComeBackFromXml)
{
    MapLoadData data{.m_DynamicLoad = true, .m_AppearDistance = 20, .m_DisappearDistance = 25.5f};
    data.m_ObjInfos.resize(2);
    data.m_ObjInfos[0] = {.m_Name = "桥", .m_ParentIndex = -1, .m_Position = {1, 2, 3}};
    data.m_ObjInfos[0].m_Prefab = {{.m_Path = "Assets/0200000001.prefab", .m_Radius = 4}};
    data.m_ObjInfos[1].m_LightMap = {
        {.m_IsStatic = true, .m_LightMapIndex = 3, .m_LightMapOffset = {0.5f, 0.5f, 0, 0.25f}}};
    pugi::xml_document document;
    MapLoadData::Layout().ToXml(&data, document.append_child("load"));
    MapLoadData read;
    ASSERT_EQ(MapLoadData::Layout().FromXml(&read, document.child("load")), "");
    EXPECT_TRUE(read.m_DynamicLoad);
    EXPECT_EQ(read.m_DisappearDistance, 25.5f);
    ASSERT_EQ(read.m_ObjInfos.size(), 2u);
    EXPECT_EQ(read.m_ObjInfos[0].m_Name, "桥");
    EXPECT_EQ(read.m_ObjInfos[0].m_Position, glm::vec3(1, 2, 3));
    EXPECT_TRUE(read.m_ObjInfos[0].HasPrefab());
    EXPECT_TRUE(read.m_ObjInfos[0].m_LightMap.empty());
    EXPECT_FALSE(read.m_ObjInfos[1].HasPrefab());
    EXPECT_EQ(read.m_ObjInfos[1].m_LightMap.at(0).m_LightMapOffset.w, 0.25f);

    document.load_string(R"(<load dynamicLoad="True" appearDistance="near"/>)");
    EXPECT_NE(MapLoadData::Layout().FromXml(&read, document.child("load")), "") << "no number";
}

TEST(MapLayers, MarksByTheirNumbers)
{
    MapLayer& layer = *engine::ui::Create("Marks").Owner().Add<MapLayer>();
    EXPECT_FALSE(layer.Remove(1));
    layer.Add({{}, {0, 0, 4, 4}}, 1);
    layer.AddOval({{}, {0, 0, 4, 4}}, 2);
    EXPECT_TRUE(layer.Remove(1));
    EXPECT_FALSE(layer.Remove(1));
    EXPECT_TRUE(layer.Remove(2));
    for (const auto& [width, segments] : {std::pair{1, 0}, {60, 16}, {120, 24}, {200, 36}})
        EXPECT_EQ(MapLayer::SegmentsOf(width, std::min(width, 50)), segments) << width;
    engine::World::End();
}
