// What a map's two files hold: its scene, navigation points, streamed objects, sounds and heights (".map"), and one
// word of facts for each tile (".logic").
#pragma once

#include "game/scene/tile.h"

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Bundle;
}

// The bits of a tile's word, but for the three numbers in it.
struct eTilePropType {
    enum : uint32_t {
        Forbid = 0x1,     // blocks walking
        MagicForid = 0x2, // blocks magic and missiles
        Penetrable = 0x8, // never blocks walking, whoever stands there
        JumpPoint = 0x10,
        RelaiveZone = 0x20,
        BaiTaiZone = 0x40, // stalls
        SafeZone = 0x80,   // for maps without such regions (MapRegions)
        DickPro = 0x400,   // digging
        FishPro = 0x800,
        WoodPro = 0x1000,
        DrugPro = 0x2000, // herbs
        GuidePoint = 0x4000,
        NpcPoint = 0x8000, // someone stands here for good
        Look = 0x1000000,
    };
};
// Where a role may sit or lean: none, everywhere, or 8 and an eDirection8.
struct eSitDir {
    enum : int32_t { None, All = 7, Direction = 8 };
};
enum class eTileMaterial : int32_t { None, Stone, Grass, Snow, Land, Water, Wood, Sand, Swamp };

class MapLogicData {
public:
    std::string m_MapName; // for the log

    MapLogicData() = default;
    MapLogicData(int32_t tileX, int32_t tileZ) { SetTileXZ(tileX, tileZ, 0); }

    // Throws std::runtime_error for bytes that don't hold what they promise; the record is as it was then. The rows
    // come in the servers' order: Map turns them.
    void Load(std::string_view bytes);
    std::string Bytes() const;
    // Replaces the file; false when it can't be written.
    bool Save(const std::string& path) const;

    int32_t TileX() const { return m_TileX; }
    int32_t TileZ() const { return m_TileZ; }
    const std::vector<uint32_t>& Tiles() const { return m_Tiles; } // x + z * TileX
    bool CheckXZ(int32_t tx, int32_t tz) const
    {
        return uint32_t(tx) < uint32_t(m_TileX) && uint32_t(tz) < uint32_t(m_TileZ);
    }

    // Outside the grid: blocked for all, without a material. Only the calls with "log" say so.
    uint32_t GetTileType(int32_t tx, int32_t tz) const; // log
    bool IsTileType(int32_t tx, int32_t tz, uint32_t type) const
    {
        return CheckXZ(tx, tz) && (At(tx, tz) & type) == type;
    }
    bool IsForbid(Tile tile) const { return !CheckXZ(tile.x, tile.z) || At(tile.x, tile.z) & eTilePropType::Forbid; }
    eTileMaterial GetTileMaterial(int32_t tx, int32_t tz) const; // log
    int32_t GetSitDir(int32_t tx, int32_t tz) const { return CheckXZ(tx, tz) ? At(tx, tz) >> 16 & 0xf : 0; }
    int32_t GetLeanOnDir(int32_t tx, int32_t tz) const { return CheckXZ(tx, tz) ? At(tx, tz) >> 20 & 0xf : 0; }

    // Nothing happens outside the grid, but for a log line.
    void SetTileType(int32_t tx, int32_t tz, uint32_t type); // keeps the material only
    void AddTileType(int32_t tx, int32_t tz, uint32_t type);
    void DelTileType(int32_t tx, int32_t tz, uint32_t type);
    void SetTileMaterial(int32_t tx, int32_t tz, eTileMaterial material);

    // Old tiles stay where they were.
    void SetTileXZ(int32_t tx, int32_t tz, uint32_t defaultvalue);
    void ReverseTileZ();
    // Blocks walkable tiles that nobody can reach, and names them in the log.
    void CheckGridError(std::string_view mapname);

private:
    uint32_t At(int32_t tx, int32_t tz) const { return m_Tiles[size_t(tx) + size_t(tz) * size_t(m_TileX)]; }
    uint32_t* Find(int32_t tx, int32_t tz); // log
    bool CheckXZError(int32_t tx, int32_t tz) const;

    int32_t m_TileX = 0, m_TileZ = 0;
    std::vector<uint32_t> m_Tiles;
};

// A navigation point: far routes go from one to the next. Old name, "guild" has nothing to do with families.
struct GuildPoint {
    Tile m_Tile;
    std::array<float, 8> m_LinkDistance{}; // along the path to the neighbour in that direction; 0 is no way
};

// At most one point for each cell of 11 x 11 tiles.
class MapGuildData {
public:
    static constexpr int32_t GUILD_POINT_SIZE = 11;

    int32_t m_SizeX = 0, m_SizeZ = 0;
    std::vector<std::optional<GuildPoint>> m_GuildPoints; // x + z * SizeX

    const GuildPoint* GetGuildPoint(Tile cell) const;
    // Chooses the points for a grid and measures the ways between them.
    void GenerateGuildPoints(const MapLogicData& grid);
};

struct MapSoundObj {
    std::string SoundName;
    Tile Grid;
    uint16_t Distance = 0; // in tiles
    bool Loop = false;
};

// Scenery that comes and goes with the player.
struct DynamicSceneObj {
    struct LightMap {
        std::string name;    // of the object that has the renderer
        int32_t index = -1;  // negative is none
        glm::vec4 offset{0}; // scale, then offset
    };

    std::string name; // of the ground's pieces a number
    Tile tile;
    glm::vec3 position{0}, rotation{0}, scale{1}; // rotation in degrees about x, y, z
    std::string prefab;
    std::vector<LightMap> lightMaps; // of its renderers in their order
};

class MapData {
public:
    static constexpr uint16_t VERSION = 2;

    std::string m_SceneFile;
    float m_TileSize = 1;
    float m_MinimapSize = 1;
    std::string m_RoleLightName = "RoleLight";
    MapLogicData m_LogicData;
    MapGuildData m_GuildData;
    std::vector<DynamicSceneObj> m_DynamicSceneObjs;
    uint32_t m_TerrainCount = 1; // pieces of the ground among them
    std::vector<MapSoundObj> m_Sounds;
    std::vector<float> m_LogicHeightList; // of the ground, by tile

    // The ".map" bytes. Throws std::runtime_error for bytes that don't hold what they promise.
    void Load(std::string_view bytes);
    std::string Bytes() const;

    // Both files. False, with a log line that names the missing one; damaged ones throw.
    bool LoadFromZip(std::string_view mapName);  // out of the map pack
    bool LoadFromFile(std::string_view mapName); // out of the folder "map"
    bool LoadFromBundle(engine::Bundle* bundle, std::string_view mapName);
    // Out of the map pack only what a picture of the map needs: its tiles, in the servers' order, and how much of the
    // picture's sides they cover. False, with a log line, when a file is missing; damaged ones throw.
    static bool ReadTiles(std::string_view mapName, MapLogicData& tiles, float& share);

    Tile WorldPosToTile(const glm::vec3& position) const
    {
        return {int32_t(position.x / m_TileSize), int32_t(position.z / m_TileSize)};
    }
    // The middle of the tile.
    glm::vec3 TileToWorldPos(Tile tile, float y = 0) const
    {
        return {(float(tile.x) + 0.5f) * m_TileSize, y, (float(tile.z) + 0.5f) * m_TileSize};
    }
};
