// The map that the player is on: its files, its scene, and the questions that every step, shot and search asks of its
// tiles. Tiles are the client's. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/scene/map_data.h"

#include "engine/core/game_object.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

class MapRegions;
class SceneLoader;

// Tiles that roles stand on, counted: several may share one. Steps cost no memory: the grid grows to the furthest tile.
class DynamicTileData {
public:
    bool IsForbid(Tile tile) const
    {
        const uint16_t* const count = Find(tile);
        return count && *count > 0;
    }
    void AddForbid(Tile tile)
    {
        if (tile.x < 0 || tile.z < 0 || tile.x >= kLongest || tile.z >= kLongest)
            return;
        if (m_Rows.size() <= size_t(tile.z))
            m_Rows.resize(size_t(tile.z) + 1);
        std::vector<uint16_t>& row = m_Rows[size_t(tile.z)];
        if (row.size() <= size_t(tile.x))
            row.resize(size_t(tile.x) + 1);
        m_Version += row[size_t(tile.x)]++ == 0;
    }
    void DelForbid(Tile tile)
    {
        if (uint16_t* const count = const_cast<uint16_t*>(Find(tile)); count && *count > 0)
            m_Version += --*count == 0;
    }
    void Clear()
    {
        m_Rows.clear();
        ++m_Version;
    }
    // Another number whenever a tile is taken or becomes free.
    uint32_t Version() const { return m_Version; }

private:
    static constexpr int32_t kLongest = 1 << 14;

    const uint16_t* Find(Tile tile) const
    {
        if (tile.x < 0 || tile.z < 0 || size_t(tile.z) >= m_Rows.size() ||
            size_t(tile.x) >= m_Rows[size_t(tile.z)].size())
            return nullptr;
        return &m_Rows[size_t(tile.z)][size_t(tile.x)];
    }

    std::vector<std::vector<uint16_t>> m_Rows;
    uint32_t m_Version = 0;
};

class Map {
public:
    Map();
    ~Map();

    std::string MapName;  // the key name; empty outside the world
    uint64_t MapGUID = 0; // the server's instance of it
    std::string SceneFile;
    ::DynamicTileData DynamicTileData;
    // Whether tiles that roles stand on block the player: not for a ghost, nor in a rush. Set by the player.
    bool RolesBlock = false;

    // ---- Entering and leaving

    // True at once for the map that is there. When it can't be loaded, nothing of it stays.
    bool LoadMap(const std::string& mapName);
    void Update();
    void OnExitGame();
    bool IsLoading() const { return m_Loding; }
    // Shows or hides what stands below the scene's roots; the roots stay as they are.
    static void SetSceneActive(bool on);
    SceneLoader& Loader() const { return *m_SceneLoader; }
    MapRegions& Regions() const { return *m_Regions; }
    // Roles stand anew on a map whose data was still there.
    static inline Door<void()> UpdateRolePos{"placing the roles on a map that was visited before"};

    // None outside the world.
    const MapData* Data() const { return m_Data; }
    MapData* Data() { return m_Data; }

    // ---- Tiles

    bool IsTileType(int32_t tx, int32_t tz, uint32_t type) const;
    bool IsForbid(Tile tile) const // for the player's steps
    {
        if (!m_Data)
            return true;
        const MapLogicData& grid = m_Data->m_LogicData;
        if (!grid.CheckXZ(tile.x, tile.z) || grid.IsTileType(tile.x, tile.z, eTilePropType::NpcPoint))
            return true;
        if (grid.IsTileType(tile.x, tile.z, eTilePropType::Penetrable))
            return false;
        return grid.IsForbid(tile) || (RolesBlock && DynamicTileData.IsForbid(tile));
    }
    bool IsNotForbid(Tile tile) const { return !IsForbid(tile); }
    // Another number whenever one of those answers may have changed: for whoever keeps ways that he has found.
    uint64_t WaysVersion() const
    {
        return uint64_t(m_GroundVersion) << 33 | uint64_t(RolesBlock) << 32 |
               (RolesBlock ? DynamicTileData.Version() : 0);
    }
    bool IsTerrainForbid(Tile tile) const; // whoever stands there
    bool IsMForbid(Tile tile) const;       // for magic
    void SetIngroForbidPro(Tile tile, bool penetrable);
    void SetNpcPoint(Tile tile, bool taken);
    bool IsNPCPoint(Tile tile) const;

    // On square rings around the tile, which itself doesn't count.
    Tile FindNearest(Tile tile, int32_t distance) const;
    // The first open tile on the line from `tile`, which is moved into the map, back to `start`, which doesn't count.
    Tile FindNearestLine(Tile tile, Tile start) const;
    // Walks the line without its end; stops at the first tile for which the test answers true.
    template <class Test>
    static bool BresenhamTest(Tile from, Tile to, Test test, Tile& hit);

    // ---- Frames and places

    int32_t GetLogicWidth() const { return m_Data ? m_Data->m_LogicData.TileX() : 0; }
    int32_t GetLogicHeight() const { return m_Data ? m_Data->m_LogicData.TileZ() : 0; }
    Tile ToClient(ServerTile tile) const { return {tile.x, GetLogicHeight() - 1 - tile.y}; }
    ServerTile ToServer(Tile tile) const { return {tile.x, GetLogicHeight() - 1 - tile.z}; }

    Tile WorldToTile(const glm::vec3& position) const;
    // The middle of the tile, on the ground's real height with `rayCastY`.
    glm::vec3 TileToWorld(Tile tile, bool rayCastY = false) const;
    glm::vec3 WorldToTileCenter(const glm::vec3& position) const;
    float GetLogicHeight(Tile tile) const; // as the map's file has it

    // ---- The ground before the scene's own is there

    // A plain one, so that roles never stand on nothing.
    void ShowDefaultTerrain();
    void DisableDefaultTerrain(); // the real one has come
    bool IsDefaultTerrainActive() const;
    // A coarse ground of maps that were seen before, for those in the list. An empty list means all, none no map.
    std::optional<std::vector<std::string>> m_CacheMapList;
    bool NeedCache() const;
    void LoadCacheTerrain();

private:
    static constexpr const char* kEmptyScene = "0000000998"; // for clients that draw nothing

    bool ReadData(const std::string& mapName);
    void PrepareNewGrid(const std::string& mapName, MapLogicData& grid) const;
    void SetBits(Tile tile, uint32_t type, bool on);

    void OnTerrainObjLoaded(std::string name, engine::GameObject* terrain);
    void ShowCacheTerrain(bool on);

    std::unique_ptr<SceneLoader> m_SceneLoader;
    std::unique_ptr<MapRegions> m_Regions;
    bool m_Loding = true; // until the first map is there, and while files are read
    uint32_t m_GroundVersion = 0;
    MapData* m_Data = nullptr;
    std::unordered_map<std::string, std::unique_ptr<MapData>> m_MapDataList; // every map since the start
    engine::Ref<engine::GameObject> m_TerrainCollider, m_CacheTerrain, m_CacheTerrainLight;
    std::map<std::string, engine::Ref<engine::GameObject>> m_CacheTerrainList; // by scene
    std::string m_CacheTerrainLoading;
};

template <class Test>
bool Map::BresenhamTest(Tile from, Tile to, Test test, Tile& hit)
{
    const auto sign = [](int32_t value) { return (value > 0) - (value < 0); };
    const Tile way = to - from, step{sign(way.x), sign(way.z)};
    const int32_t dx = std::abs(way.x), dz = std::abs(way.z), major = std::max(dx, dz), minor = std::min(dx, dz);
    const bool alongX = dz < dx;
    int32_t error = major / 2;
    for (int32_t i = 0; i < major; ++i) {
        if (test(from)) {
            hit = from;
            return true;
        }
        error += minor;
        const bool both = error >= major;
        if (both)
            error -= major;
        if (alongX || both)
            from.x += step.x;
        if (!alongX || both)
            from.z += step.z;
    }
    return false;
}
