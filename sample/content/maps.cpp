// Packs the maps and the quests, and draws a map as the game reads it.
#include "sample/content/commands.h"
#include "sample/content/map_source.h"
#include "sample/content/scenery.h"

#include "common/archive.h"
#include "common/file.h"
#include "common/text.h"
#include "engine/core/device.h"
#include "engine/gfx/picture.h"
#include "game/data/creature_tables.h"
#include "game/data/map_tables.h"
#include "game/data/table_lists.h"
#include "game/scene/map.h"
#include "game/scene/map_regions.h"
#include "game/scene/search_path.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace fs = std::filesystem;

namespace sample {
namespace {

std::vector<fs::path> FilesOf(const fs::path& folder)
{
    std::vector<fs::path> files;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

void PackMaps(const std::string& sources, const std::string& out)
{
    common::ZipWriter zip;
    for (const fs::path& file : FilesOf(fs::path(sources) / "maps")) {
        const MapSource source = MapSource::Read(file);
        MapData map = source.Build();
        AddScenery(source, map);
        zip.Add(file.stem().string() + ".map", map.Bytes());
        zip.Add(file.stem().string() + ".logic", map.m_LogicData.Bytes());
    }
    if (!common::ReplaceFile(out + "/data/Resource3D/Map.dz", zip.Finish()))
        throw std::runtime_error("the map pack can't be written");
}
const ContentStep s_maps{40, "maps", PackMaps};

// Quests belong to an area: the sample has the area 1.
void PackQuests(const std::string& sources, const std::string& out)
{
    common::ZipWriter zip;
    for (const fs::path& file : FilesOf(fs::path(sources) / "tasks"))
        zip.Add(file.filename().string(), common::ReadFile(file).value());
    if (!common::ReplaceFile(out + "/data/Resource3D/Extra/1/Task.dz", zip.Finish()))
        throw std::runtime_error("the quest pack can't be written");
}
const ContentStep s_quests{41, "quests", PackQuests};

// ---- A map as a picture

constexpr int Scale = 6; // pixels for each tile

class MapPicture {
public:
    explicit MapPicture(Map& map) : m_map(map), m_picture({map.GetLogicWidth() * Scale, map.GetLogicHeight() * Scale})
    {
    }

    void Fill(ServerTile tile, engine::Pixel colour, int inset = 0)
    {
        for (int y = inset; y < Scale - inset; ++y)
            for (int x = inset; x < Scale - inset; ++x)
                if (m_map.Data()->m_LogicData.CheckXZ(tile.x, tile.y)) {
                    engine::Pixel& pixel = m_picture.At(tile.x * Scale + x, tile.y * Scale + y);
                    pixel = {uint8_t((pixel.r * (255 - colour.a) + colour.r * colour.a) / 255),
                             uint8_t((pixel.g * (255 - colour.a) + colour.g * colour.a) / 255),
                             uint8_t((pixel.b * (255 - colour.a) + colour.b * colour.a) / 255), 255};
                }
    }

    void Ground()
    {
        constexpr engine::Pixel Materials[] = {{90, 90, 90, 255},    {168, 160, 150, 255}, {104, 138, 92, 255},
                                               {230, 235, 240, 255}, {150, 124, 92, 255},  {64, 130, 142, 255},
                                               {176, 128, 78, 255},  {214, 196, 146, 255}, {88, 112, 84, 255}};
        const MapLogicData& grid = m_map.Data()->m_LogicData;
        for (int z = 0; z < grid.TileZ(); ++z)
            for (int x = 0; x < grid.TileX(); ++x) {
                const ServerTile tile = m_map.ToServer({x, z});
                const size_t material = size_t(grid.GetTileMaterial(x, z));
                Fill(tile, Materials[material < std::size(Materials) ? material : 0]);
                if (grid.IsTileType(x, z, eTilePropType::MagicForid))
                    Fill(tile, {40, 30, 30, 170});
                if (grid.IsTileType(x, z, eTilePropType::Penetrable))
                    Fill(tile, {255, 255, 255, 60});
            }
    }

    template <class Test>
    void Area(Test contains, engine::Pixel colour)
    {
        for (int y = 0; y < m_map.GetLogicHeight(); ++y)
            for (int x = 0; x < m_map.GetLogicWidth(); ++x)
                if (contains(x, y))
                    Fill({x, y}, colour);
    }

    void Save(const std::string& file) const
    {
        if (!m_picture.SavePng(file))
            throw std::runtime_error(file + " can't be written");
    }

private:
    Map& m_map;
    engine::Picture m_picture;
};

void DrawMap(const Words& words)
{
    if (words.size() != 3 && words.size() != 7)
        throw std::runtime_error("map needs the data folder, the map's key name, the picture to write and, for a "
                                 "route, x y x y");
    engine::Folders::Set(words[0], words[0]);
    for (IDataPool* pool : DBDataPoolsInfo::GetDataPools())
        if (const std::string file = pool->GetRealPath(); !file.empty())
            pool->TryReadXml(file, FromXmlType::FromXml, true);
    Map map;
    if (!map.LoadMap(words[1]))
        throw std::runtime_error("the map " + words[1] + " can't be loaded");
    MapRegions& regions = map.Regions();
    regions.Build();

    MapPicture picture(map);
    picture.Ground();
    picture.Area([&](int x, int y) { return regions.InSafeZone(x, y); }, {90, 220, 130, 60});
    picture.Area([&](int x, int y) { return regions.InAthleticsZone(x, y); }, {230, 70, 60, 70});
    picture.Area([&](int x, int y) { return MapRegions::InStallRegion(words[1], x, y); }, {250, 200, 60, 50});
    picture.Area([&](int x, int y) { return regions.IsInDigRegion(x, y); }, {120, 90, 220, 70});
    for (const SpecialRegion& region : regions.ReliveRegions())
        picture.Area([&](int x, int y) { return region.Contains(x, y); }, {120, 200, 255, 90});
    for (const RegionPointData& point : regions.SafePoints())
        picture.Fill({point.Point.x, point.Point.y}, {30, 255, 120, 255}, 1);
    for (const RegionPointData& point : regions.AthleticsPoints())
        picture.Fill({point.Point.x, point.Point.y}, {255, 60, 40, 255}, 1);
    for (const JumpDB* jump : JumpConfig::Instance().Data())
        if (jump->from_map == words[1])
            for (uint32_t x = 0; x <= jump->from_width; ++x)
                for (uint32_t y = 0; y <= jump->from_height; ++y)
                    picture.Fill({int(jump->from_left + x), int(jump->from_top + y)}, {255, 120, 255, 200});
    for (const NpcGenDB* place : NpcGenDBMgr::Instance().Data())
        if (place->map_name == words[1])
            picture.Fill({place->x, place->y}, {255, 230, 120, 255});

    if (words.size() == 7) {
        int at[4];
        for (int i = 0; i < 4; ++i) {
            const std::optional<int> number = common::WholeNumber<int>(words[size_t(3 + i)]);
            if (!number)
                throw std::runtime_error(words[size_t(3 + i)] + " is no tile");
            at[i] = *number;
        }
        SearchPath::Path path;
        const bool isFound =
            SearchPath(map).TrySearchPath(map.ToClient({at[0], at[1]}), map.ToClient({at[2], at[3]}), 0, path, false);
        fmt::print("{}: {} steps, {:.1f} tiles long\n", isFound ? "there is a way" : "no way", path.size(),
                   SearchPath::CalcPathDistance(path));
        for (const Tile tile : path)
            picture.Fill(map.ToServer(tile), {255, 255, 255, 255}, 2);
    }
    picture.Save(words[2]);
}
const Command s_map{"map", "DATA NAME OUT.png [X Y X Y]",
                    "draws a map with its areas and people, and a way between two tiles", DrawMap};

} // namespace
} // namespace sample
