#include "sample/server/grounds.h"

#include "engine/core/device.h"
#include "game/data/map_tables.h"
#include "game/scene/map_data.h"
#include "game/scene/map_regions.h"

#include <exception>
#include <map>

namespace sample {
namespace {

std::map<std::string, MapLogicData, std::less<>> s_tiles; // by the map's key name, in the server's rows

bool HasProperty(std::string_view map, int x, int y, uint32_t property)
{
    const auto tiles = s_tiles.find(map);
    return tiles != s_tiles.end() && tiles->second.IsTileType(x, y, property);
}

} // namespace

std::string Grounds::Load(const std::string& folder)
{
    engine::Folders::Set(folder, folder);
    for (const auto& [id, map] : MapDBMgr::Instance().Data()) {
        float share = 0;
        try {
            if (!MapData::ReadTiles(map->Logic, s_tiles[map->KeyName], share))
                return "there is no map " + map->Logic + " in " + folder;
        } catch (const std::exception& error) {
            return "the map " + map->Logic + ": " + error.what();
        }
    }
    return {};
}

bool Grounds::IsOpen(std::string_view map, int x, int y)
{
    const auto tiles = s_tiles.find(map);
    return tiles == s_tiles.end() || !tiles->second.IsForbid({x, y});
}

bool Grounds::IsSafe(std::string_view map, int x, int y)
{
    return MapRegions::IsIn(SafeRegionConfig::Instance(), map, x, y);
}

bool Grounds::IsMine(std::string_view map, int x, int y)
{
    return MapRegions::IsIn(DigRegionConfig::Instance(), map, x, y) && HasProperty(map, x, y, eTilePropType::Forbid);
}

const RegionInfoDB* Grounds::RevivalOn(std::string_view map)
{
    const auto* const rows = ReliveRegionConfig::Instance().Get(map);
    return rows && !rows->empty() ? rows->front() : nullptr;
}

} // namespace sample
