// Searches for ways beside the least that they can be: A* on flat arrays.
#include "bench/own_folder.h"
#include "bench/ratio.h"
#include "game/scene/map.h"
#include "game/scene/scene_loader.h"
#include "game/scene/search_path.h"
#include "game/scene/testing/map_pack.h"

#include <benchmark/benchmark.h>

#include <algorithm>

namespace {

constexpr int32_t kSize = 1000;

// Walls across the whole map, each with one gap, now on the left and now on the right.
Map& Walls()
{
    static std::unique_ptr<Map> map = [] {
        const OwnFolder folder;
        SceneLoader::LoadingFailed.Fill([] {});
        MapData data;
        data.m_SceneFile = "0000000101";
        data.m_LogicData = MapLogicData(kSize, kSize);
        for (int32_t wall = 0; wall < 9; ++wall)
            for (int32_t x = 0; x < kSize; ++x)
                if (wall % 2 ? x > 30 : x < kSize - 30)
                    data.m_LogicData.SetTileType(x, 100 + wall * 100, eTilePropType::Forbid);
        AddNavigationPoints(data);
        MapPack pack;
        pack.Add("walls", data);
        pack.Install();
        KnowMap(1, "walls", "walls");
        auto made = std::make_unique<Map>();
        if (!made->LoadMap("walls"))
            std::abort();
        return made;
    }();
    return *map;
}

// The bare search: costs as on the map, everything in arrays, and nothing kept but the way.
class Bare {
public:
    explicit Bare(Tile size)
        : m_size(size), m_cost(size_t(size.x) * size_t(size.z)), m_from(m_cost.size()), m_seen(m_cost.size())
    {
    }

    template <class Cost>
    bool Search(Tile start, Tile end, size_t most, Cost cost, std::vector<Tile>& path)
    {
        ++m_search;
        m_open.clear();
        const auto index = [&](Tile tile) { return uint32_t(tile.x + tile.z * m_size.x); };
        const auto guess = [&](Tile tile) { return 10 * (std::abs(tile.x - end.x) + std::abs(tile.z - end.z)); };
        m_cost[index(start)] = 0;
        m_from[index(start)] = index(start);
        m_seen[index(start)] = m_search;
        m_open.push_back({guess(start), index(start)});
        path.clear();
        for (size_t count = 1; !m_open.empty() && count <= most;) {
            std::pop_heap(m_open.begin(), m_open.end(), std::greater());
            const uint32_t at = m_open.back().second;
            m_open.pop_back();
            const Tile tile{int32_t(at) % m_size.x, int32_t(at) / m_size.x};
            const Tile before{int32_t(m_from[at]) % m_size.x, int32_t(m_from[at]) / m_size.x};
            for (int32_t direction = 0; direction < 8; ++direction) {
                const Tile next = tile + Direction8::GetDirectionOffset(eDirection8(direction));
                if (uint32_t(next.x) >= uint32_t(m_size.x) || uint32_t(next.z) >= uint32_t(m_size.z))
                    continue;
                const int32_t step = cost(tile, next, direction);
                if (step == 0)
                    continue;
                const int32_t sum = m_cost[at] + step + (tile != start && tile - before != next - tile ? 50 : 0);
                const uint32_t to = index(next);
                if (m_seen[to] == m_search && m_cost[to] <= sum)
                    continue;
                count += m_seen[to] != m_search;
                m_seen[to] = m_search;
                m_cost[to] = sum;
                m_from[to] = at;
                if (next == end) {
                    for (uint32_t i = to; i != index(start); i = m_from[i])
                        path.push_back({int32_t(i) % m_size.x, int32_t(i) / m_size.x});
                    path.push_back(start);
                    std::ranges::reverse(path);
                    return true;
                }
                m_open.push_back({sum + guess(next), to});
                std::push_heap(m_open.begin(), m_open.end(), std::greater());
            }
        }
        return false;
    }

private:
    Tile m_size;
    std::vector<int32_t> m_cost;
    std::vector<uint32_t> m_from, m_seen;
    std::vector<std::pair<int32_t, uint32_t>> m_open;
    uint32_t m_search = 0;
};

constexpr Tile kStart{500, 16}, kEnd{500, 980};          // through every gap
constexpr Tile kNearStart{500, 205}, kNearEnd{500, 195}; // on the two sides of a wall: looks at 400 tiles in vain

auto OverTiles(const Map& map)
{
    return [&grid = map.Data()->m_LogicData](Tile, Tile to, int32_t direction) {
        return grid.IsForbid(to) ? 0 : direction % 2 ? 14 : 10;
    };
}

void BareNear(benchmark::State& state)
{
    const Map& map = Walls();
    Bare bare({kSize, kSize});
    std::vector<Tile> path;
    for (auto _ : state)
        benchmark::DoNotOptimize(bare.Search(kNearStart, kNearEnd, 400, OverTiles(map), path));
}

void Near(benchmark::State& state)
{
    const SearchPath search(Walls());
    SearchPath::Path path;
    for (auto _ : state)
        benchmark::DoNotOptimize(search.SearchTilePath(kNearStart, kNearEnd, path, 400, true));
}

// From point to point, then over the tiles between each two.
void BareFar(benchmark::State& state)
{
    const Map& map = Walls();
    const MapGuildData& points = map.Data()->m_GuildData;
    Bare cells({points.m_SizeX, points.m_SizeZ}), tiles({kSize, kSize});
    const auto link = [&](Tile from, Tile, int32_t direction) {
        const GuildPoint* point = points.GetGuildPoint(from);
        return point ? int32_t(10 * point->m_LinkDistance[size_t(direction)]) : 0;
    };
    const auto around = [](Tile tile) {
        const int32_t x = tile.x / 11, z = tile.z / 11;
        return std::array<Tile, 4>{{{x, z}, {x - 1, z}, {x, z - 1}, {x - 1, z - 1}}};
    };
    std::vector<Tile> way, piece;
    for (auto _ : state) {
        for (const Tile from : around(kStart)) // the planner compares the points around both ends
            for (const Tile to : around(kEnd))
                cells.Search(from, to, kSize * kSize, link, way);
        for (size_t i = 1; i < way.size(); ++i)
            tiles.Search(points.GetGuildPoint(way[i - 1])->m_Tile, points.GetGuildPoint(way[i])->m_Tile, 1000,
                         OverTiles(map), piece);
        benchmark::DoNotOptimize(piece.data());
    }
    if (way.size() < 500)
        state.SkipWithError("there is no way");
}

void Far(benchmark::State& state)
{
    const SearchPath search(Walls());
    SearchPath::Path path;
    for (auto _ : state)
        if (!search.TrySearchPath(kStart, kEnd, 0, path, false))
            state.SkipWithError("there is no way");
    state.counters["steps"] = double(path.size());
}

BENCHMARK(BareNear);
BENCHMARK(Near);
BENCHMARK(BareFar);
BENCHMARK(Far);

} // namespace

int main(int argc, char** argv)
{
    return RunWithRatios(argc, argv, {{"Near", "BareNear", 3}, {"Far", "BareFar", 3}});
}
