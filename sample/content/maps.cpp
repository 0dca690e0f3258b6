// Packs the maps and the quests, and draws a map as the game reads it.
#include "sample/content/commands.h"
#include "sample/content/files.h"
#include "sample/content/map_source.h"
#include "sample/content/scenery.h"
#include "sample/hunts.h"

#include "common/archive.h"
#include "common/text.h"
#include "engine/core/device.h"
#include "engine/gfx/picture.h"
#include "game/data/creature_tables.h"
#include "game/data/map_tables.h"
#include "game/data/table_lists.h"
#include "game/scene/auto_find_path.h"
#include "game/scene/map.h"
#include "game/scene/map_regions.h"
#include "game/scene/scene_loader.h"
#include "game/scene/search_path.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace fs = std::filesystem;

namespace sample {
namespace {

// A directory_iterator promises no order. Sorting gives the archives the same order of entries on
// each run.
std::vector<fs::path> FilesOf(const fs::path& folder)
{
    std::vector<fs::path> files;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

// One source file becomes two entries named after its stem: for 101.txt these are 101.map and
// 101.logic. The scenery is added before either is turned into bytes. A source that fails to read
// throws before the archive is written, so an old one stays as it was.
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
    WriteOrThrow(out + "/data/Resource3D/Map.dz", zip.Finish());
}
const ContentStep s_maps{40, "maps", PackMaps};

// Quests belong to an area: the sample has the area 1.
void PackQuests(const std::string& sources, const std::string& out)
{
    common::ZipWriter zip;
    // The quest texts pass through WithPlacesOfHunts on their way in, so the archive needn't hold
    // them as they stand in the sources. Entries keep the full file name, with its extension.
    for (const fs::path& file : FilesOf(fs::path(sources) / "tasks"))
        zip.Add(file.filename().string(), WithPlacesOfHunts(ReadOrThrow(file)));
    WriteOrThrow(out + "/data/Resource3D/Extra/1/Task.dz", zip.Finish());
}
// Naming the folder lets a partial make run this step by itself when only the quests changed.
const ContentStep s_quests{41, "quests", PackQuests, "tasks"};

// ---- A map as a picture

constexpr int kScale = 6; // pixels for each tile

// Holds a reference to the map and takes its size once, when built. The map has to outlive the
// picture, and after loading another map a new picture is needed.
class MapPicture {
public:
    explicit MapPicture(const Map& map)
        : m_map(map), m_picture({map.GetLogicWidth() * kScale, map.GetLogicHeight() * kScale})
    {
    }

    // Takes server tiles and blends the colour over what is there, so the order of calls shows in
    // the result. The inset leaves a rim: of the 6 by 6 pixels, 1 leaves 4 by 4 and 2 leaves 2 by
    // 2.
    void Fill(ServerTile tile, engine::Pixel colour, int inset = 0)
    {
        for (int y = inset; y < kScale - inset; ++y)
            for (int x = inset; x < kScale - inset; ++x)
                if (m_map.Data()->m_LogicData.CheckXZ(tile.x, tile.y)) {
                    engine::Pixel& pixel = m_picture.At(tile.x * kScale + x, tile.y * kScale + y);
                    // Weighs old and new by the alpha and stays opaque. White with alpha 60 over a
                    // red of 104 gives (104 * 195 + 255 * 60) / 255 = 139.
                    pixel = {uint8_t((pixel.r * (255 - colour.a) + colour.r * colour.a) / 255),
                             uint8_t((pixel.g * (255 - colour.a) + colour.g * colour.a) / 255),
                             uint8_t((pixel.b * (255 - colour.a) + colour.b * colour.a) / 255), 255};
                }
    }

    void Ground()
    {
        // Indexed by the number of the tile's material; a number beyond the table takes the first
        // colour.
        constexpr engine::Pixel kMaterials[] = {{90, 90, 90, 255},    {168, 160, 150, 255}, {104, 138, 92, 255},
                                                {230, 235, 240, 255}, {150, 124, 92, 255},  {64, 130, 142, 255},
                                                {176, 128, 78, 255},  {214, 196, 146, 255}, {88, 112, 84, 255}};
        const MapLogicData& grid = m_map.Data()->m_LogicData;
        for (int z = 0; z < grid.TileZ(); ++z)
            for (int x = 0; x < grid.TileX(); ++x) {
                // The grid is walked in the client's tiles, while Fill wants the server's, so each
                // place is converted first.
                const ServerTile tile = m_map.ToServer({x, z});
                const size_t material = size_t(grid.GetTileMaterial(x, z));
                Fill(tile, kMaterials[material < std::size(kMaterials) ? material : 0]);
                // Both marks are laid over the material, and a tile that has both gets the dark
                // one first and the light one on top.
                if (grid.IsTileType(x, z, eTilePropType::MagicForid))
                    Fill(tile, {40, 30, 30, 170});
                if (grid.IsTileType(x, z, eTilePropType::Penetrable))
                    Fill(tile, {255, 255, 255, 60});
            }
    }

    // Asks the test about each server tile of the map. Where areas overlap, their colours blend in
    // the order of the calls.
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
    const Map& m_map;
    engine::Picture m_picture;
};

// The areas, the people, and the ways to other maps.
void DrawAreas(const Map& map, MapPicture& picture)
{
    MapRegions& regions = map.Regions();
    // The regions are built before any of the questions below are asked of them.
    regions.Build();
    // The ground comes first because the areas are half transparent and have to let it show
    // through.
    picture.Ground();
    picture.Area([&](int x, int y) { return regions.InSafeZone(x, y); }, {90, 220, 130, 60});
    picture.Area([&](int x, int y) { return regions.InAthleticsZone(x, y); }, {230, 70, 60, 70});
    picture.Area([&](int x, int y) { return MapRegions::InStallRegion(map.MapName, x, y); }, {250, 200, 60, 50});
    picture.Area([&](int x, int y) { return regions.IsInDigRegion(x, y); }, {120, 90, 220, 70});
    for (const SpecialRegion& region : regions.ReliveRegions())
        picture.Area([&](int x, int y) { return region.Contains(x, y); }, {120, 200, 255, 90});
    // The rim of one pixel leaves the colour of the area visible around its points.
    for (const RegionPointData& point : regions.SafePoints())
        picture.Fill({point.Point.x, point.Point.y}, {30, 255, 120, 255}, 1);
    for (const RegionPointData& point : regions.AthleticsPoints())
        picture.Fill({point.Point.x, point.Point.y}, {255, 60, 40, 255}, 1);
    for (const JumpDB* jump : JumpConfig::Instance().Data())
        if (jump->from_map == map.MapName)
            for (uint32_t x = 0; x <= jump->from_width; ++x)
                for (uint32_t y = 0; y <= jump->from_height; ++y)
                    picture.Fill({int(jump->from_left + x), int(jump->from_top + y)}, {255, 120, 255, 200});
    for (const NpcGenDB* place : NpcGenDBMgr::Instance().Data())
        if (place->map_name == map.MapName)
            picture.Fill({place->x, place->y}, {255, 230, 120, 255});
}

// The search works in the client's tiles: both ends are converted on the way in and the steps on
// the way back. A failed search is only printed, and the picture is still made.
void DrawWay(const Map& map, ServerTile from, ServerTile to, MapPicture& picture)
{
    SearchPath::Path path;
    const bool isFound = SearchPath(map).TrySearchPath(map.ToClient(from), map.ToClient(to), 0, path, false);
    fmt::print("{} from {},{} to {},{}: {}, {} steps, {:.1f} tiles long\n", map.MapName, from.x, from.y, to.x, to.y,
               isFound ? "there is a way" : "no way", path.size(), SearchPath::CalcPathDistance(path));
    // Dots of 2 by 2 pixels leave the ground and the areas under the way readable.
    for (const Tile tile : path)
        picture.Fill(map.ToServer(tile), {255, 255, 255, 255}, 2);
}

// Turns the false of a failed load into an exception, which main prints after the command's name.
void LoadMap(Map& map, const std::string& name)
{
    if (!map.LoadMap(name))
        throw std::runtime_error("the map " + name + " can't be loaded");
}

// Both words have to be whole numbers; the message repeats them as they were typed.
ServerTile TileOf(const std::string& x, const std::string& y)
{
    const std::optional<int> column = common::WholeNumber<int>(x), row = common::WholeNumber<int>(y);
    if (!column || !row)
        throw std::runtime_error(x + " " + y + " is no tile");
    return {*column, *row};
}

// Three words draw the areas only. Seven add a start and a goal on the same map, and eight put the
// name of another map between the two.
void DrawMap(const Words& words)
{
    if (words.size() != 3 && words.size() != 7 && words.size() != 8)
        throw std::runtime_error("map needs the data folder, the map's key name, the picture to write and, for a "
                                 "route, x y x y, or x y, the other map's key name, x y");
    engine::Folders::Set(words[0], words[0]);
    // Pools that give no path for their file are passed over.
    for (IDataPool* pool : DBDataPoolsInfo::GetDataPools())
        if (const std::string file = pool->GetRealPath(); !file.empty())
            pool->TryReadXml(file, FromXmlType::FromXml, true);
    const DoorFilled<void()> noScene{SceneLoader::LoadingFailed, [] {}}; // there are no bundles here
    Map map;
    LoadMap(map, words[1]);
    if (words.size() == 3) {
        MapPicture picture(map);
        DrawAreas(map, picture);
        return picture.Save(words[2]);
    }

    // One picture for each map on the way: out.png, out-2.png …
    const std::string& end = words.size() == 8 ? words[5] : words[1];
    // The goal is counted from the end of the words, so it is right with and without the other
    // map's name: places 5 and 6 of seven words, 6 and 7 of eight.
    ServerTile from = TileOf(words[3], words[4]), to = TileOf(words[words.size() - 2], words.back());
    AutoFindPathObject& route = AutoFindPathObject::Instance();
    route.Initialize();
    // On a single map nothing is looked up. An empty route then means one picture, with the way
    // going straight to the goal.
    if (end != words[1] && !route.Find(words[1], end, map))
        throw std::runtime_error("no way leads from " + words[1] + " to " + end);
    for (int count = 1;; ++count) {
        // The optional holds its own copy of the jump, which is still needed after Pop has taken
        // it off the route.
        const std::optional<JumpDB> jump = route.IsEmpty() ? std::nullopt : std::optional(route.GetTop());
        MapPicture picture(map);
        DrawAreas(map, picture);
        // While a jump is left, the way on this map ends at the upper left tile of its area; on
        // the last map it ends at the goal.
        DrawWay(map, from, jump ? ServerTile{int(jump->from_left), int(jump->from_top)} : to, picture);
        const std::string name = words[2].substr(0, words[2].rfind('.'));
        // The first picture keeps the name as given; for the second, out.png becomes out-2.png.
        picture.Save(count == 1 ? words[2] : fmt::format("{}-{}.png", name, count));
        if (!jump)
            return;
        route.Pop();
        // The same Map object takes in the next map, and the way goes on from the tile where the
        // jump arrives.
        LoadMap(map, jump->to_map);
        from = {int(jump->to_left), int(jump->to_top)};
    }
}
const Command s_map{"map", "DATA NAME OUT.png [X Y [OTHER] X Y]",
                    "draws a map with its areas and people, and a way between two tiles, also on two maps", DrawMap};

} // namespace
} // namespace sample
