/*
 * Turns the text of a map into its things and sounds, and these into the grid of tiles that the
 * game reads. MapSource::Read cuts the text into lines of words and hands them on, one line at a
 * time, to the free Read, which fills the MapSource. Build then paints the ground and lays the
 * things over it in the order they were written. Order therefore matters twice: the size comes
 * before what is reckoned from it, and a later thing covers an earlier one.
 */
#include "sample/content/map_source.h"

#include "sample/content/files.h"

#include "common/text.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <random>
#include <stdexcept>

namespace sample {
namespace {

// The place in this list is cast to eTileMaterial, so the order has to be that of the enum.
constexpr std::array<const char*, 9> kMaterials = {"none",  "stone", "grass", "snow", "land",
                                                   "water", "wood",  "sand",  "swamp"};
// The place in this list is cast to MapThing::Kind, so both have to grow together and in the same
// order.
constexpr std::array<const char*, 10> kKinds = {"water", "bridge", "road",  "house", "wall",
                                                "tree",  "lamp",   "reeds", "stone", "gate"};

// The words are views, so the text they were cut from must outlive the line. Number also needs a
// first word for its message.
struct Line {
    std::vector<std::string_view> words;

    // Places count from 0, where the key stands, but the message counts from 1: a water line
    // without its width fails with "water needs a number as word 4".
    int Number(size_t place) const
    {
        const std::optional<int> number = place < words.size() ? common::WholeNumber<int>(words[place]) : std::nullopt;
        if (!number)
            throw std::runtime_error(fmt::format("{} needs a number as word {}", words[0], place + 1));
        return *number;
    }
    // The default stands in for a missing word only; a word that is there and is no number still
    // throws.
    int NumberOr(size_t place, int otherwise) const { return place < words.size() ? Number(place) : otherwise; }
};

template <size_t Count>
int IndexOf(const std::array<const char*, Count>& names, std::string_view name)
{
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? -1 : int(found - names.begin());
}

// Scattered, but the same each time, and never on each other.
void Scatter(MapSource& map, const Line& line)
{
    const int count = line.Number(1), x = line.Number(2), y = line.Number(3), width = line.Number(4),
              height = line.Number(5);
    // The standard fixes the numbers of minstd_rand, so a seed gives the same trees on any
    // platform. The distributions of the library promise no such thing, hence the plain remainders
    // below.
    std::minstd_rand random(unsigned(line.NumberOr(6, 1)));
    // Twenty tries for each wanted tree keep a crowded rectangle from looping for ever; it then
    // ends with fewer trees than asked for.
    for (int tries = 0, made = 0; made < count && tries < count * 20; ++tries) {
        const int treeX = x + int(random() % unsigned(width)), treeY = y + int(random() % unsigned(height));
        // One tile around a thing stays free as well: a thing at x 10 with width 3 keeps trees off
        // 9 to 13 in the rows it touches. Only things written above the trees line count.
        const bool isFree = std::ranges::none_of(map.things, [&](const MapThing& thing) {
            return treeX >= thing.x - 1 && treeX <= thing.x + thing.width && treeY >= thing.y - 1 &&
                   treeY <= thing.y + thing.height;
        });
        if (!isFree)
            continue;
        map.things.push_back({MapThing::Tree, treeX, treeY, 1, 1, int(random() % 8)});
        ++made;
    }
}

// A known key with the wrong count of words, or an unknown ground, falls through to the last
// branch and throws. A sound's row is turned over with the map's height, so the size line has to
// stand above it: with height 100, row 84 becomes 15.
void Read(MapSource& map, const Line& line)
{
    const std::string_view what = line.words[0];
    if (what == "size") {
        map.width = line.Number(1);
        map.height = line.Number(2);
    } else if (what == "scene" && line.words.size() == 2) {
        map.scene = line.words[1];
    } else if (const int material = line.words.size() == 2 ? IndexOf(kMaterials, line.words[1]) : -1;
               what == "ground" && material >= 0) {
        map.ground = eTileMaterial(material);
    } else if (what == "sound" && line.words.size() == 5) {
        // Placed in the client's tiles.
        map.sounds.push_back({fmt::format("Sound/Map/{}", line.words[1]),
                              {line.Number(2), map.height - 1 - line.Number(3)},
                              uint16_t(line.Number(4)),
                              true});
    } else if (what == "trees") {
        Scatter(map, line);
    } else if (const int kind = IndexOf(kKinds, what); kind >= 0) {
        // Width and height default to one tile and the turn to 0, which is why "lamp 57 77" is
        // enough.
        map.things.push_back({MapThing::Kind(kind), line.Number(1), line.Number(2), line.NumberOr(3, 1),
                              line.NumberOr(4, 1), line.NumberOr(5, 0)});
    } else {
        throw std::runtime_error(fmt::format("nobody knows what \"{}\" is", what));
    }
}

} // namespace

MapSource MapSource::Read(const std::string& path)
{
    const std::string text = ReadOrThrow(path);
    MapSource map;
    int number = 0;
    for (std::string_view rest : common::Split(text, '\n')) {
        ++number;
        Line line;
        // The remark is cut off before the trimming, so blanks in front of it go too. Without a
        // '#', find gives npos and the whole line stays. Repeated blanks give empty words, which
        // are skipped.
        for (const std::string_view word : common::Split(common::Trimmed(rest.substr(0, rest.find('#'))), ' '))
            if (!word.empty())
                line.words.push_back(word);
        try {
            if (!line.words.empty())
                sample::Read(map, line);
        } catch (const std::exception& error) {
            // Only here are the path and the line number known, so errors from the helpers get
            // them on the way out.
            throw std::runtime_error(fmt::format("{}:{}: {}", path, number, error.what()));
        }
    }
    if (map.width <= 0 || map.height <= 0)
        throw std::runtime_error(path + ": its size is missing");
    return map;
}

MapData MapSource::Build() const
{
    constexpr uint32_t kSolid = eTilePropType::Forbid | eTilePropType::MagicForid;
    struct Rule {
        uint32_t bits;
        eTileMaterial material; // None leaves the ground's
    };
    // Indexed by MapThing::Kind, so the rows stand in the order of the enum. A bridge written
    // below water gives its tiles the bits 0 and wood instead of Forbid and water.
    constexpr Rule kRules[] = {
        {eTilePropType::Forbid, eTileMaterial::Water},
        {0, eTileMaterial::Wood},
        {0, eTileMaterial::Stone},
        {kSolid, eTileMaterial::None},
        {kSolid, eTileMaterial::None},
        {kSolid, eTileMaterial::None},
        {kSolid, eTileMaterial::None},
        {0, eTileMaterial::Swamp},
        {kSolid, eTileMaterial::None},
        {0, eTileMaterial::None},
    };
    MapData map;
    map.m_SceneFile = scene;
    map.m_Sounds = sounds;
    map.m_LogicData = MapLogicData(width, height);
    MapLogicData& grid = map.m_LogicData; // in the files' order: row 0 is the top
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            grid.SetTileMaterial(x, y, ground);
    for (const MapThing& thing : things) {
        const Rule& rule = kRules[thing.kind];
        // Things that reach over the edge are cut to the grid: one at x -1 with width 3 covers
        // columns 0 and 1.
        for (int y = std::max(0, thing.y); y < std::min(height, thing.y + thing.height); ++y)
            for (int x = std::max(0, thing.x); x < std::min(width, thing.x + thing.width); ++x) {
                grid.SetTileType(x, y, rule.bits);
                if (rule.material != eTileMaterial::None)
                    grid.SetTileMaterial(x, y, rule.material);
            }
    }
    // The guild points are made from a copy with its rows reversed, while the grid of the map
    // keeps the order of the files.
    MapLogicData client = grid;
    client.ReverseTileZ();
    map.m_GuildData.GenerateGuildPoints(client);
    map.m_LogicHeightList.assign(size_t(width) * size_t(height), 0);
    return map;
}

} // namespace sample
