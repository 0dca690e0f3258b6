#include "game/scene/search_path.h"

#include "game/scene/a_star.h"
#include "game/scene/map.h"

#include <cmath>
#include <limits>

namespace {

constexpr int32_t kNearSteps = 400; // tiles to look at between neighbouring places
constexpr int32_t kLinkSteps = 1000;

// One for all searches: its memory stays.
AStar& Searcher()
{
    static AStar searcher;
    return searcher;
}

struct TileMethod {
    static constexpr int32_t kStraight = 10, kDiagonal = 14, kTurn = 50;

    Tile Size() const { return {grid.TileX(), grid.TileZ()}; }
    int32_t GetG(Tile, int32_t direction) const { return direction % 2 ? kDiagonal : kStraight; }
    int32_t GetH(Tile from, Tile to) const { return kStraight * (std::abs(to.x - from.x) + std::abs(to.z - from.z)); }
    int32_t GetGOnTurn() const { return kTurn; }

    const MapLogicData& grid;
};

struct WalkMethod : TileMethod {
    bool CanMove(Tile, Tile to) const { return !map.IsForbid(to); }
    const Map& map;
};

// Over the grid alone, before there is a map.
struct GridMethod : TileMethod {
    bool CanMove(Tile, Tile to) const { return !grid.IsForbid(to); }
};

struct GuildMethod {
    Tile Size() const { return {points.m_SizeX, points.m_SizeZ}; }
    int32_t GetG(Tile cell, int32_t direction) const
    {
        const GuildPoint* point = points.GetGuildPoint(cell);
        const float weight = direction % 2 ? TileMethod::kDiagonal : TileMethod::kStraight;
        return point ? int32_t(weight * point->m_LinkDistance[size_t(direction)]) : 0;
    }
    int32_t GetH(Tile from, Tile to) const
    {
        const GuildPoint *a = points.GetGuildPoint(from), *b = points.GetGuildPoint(to);
        if (!a || !b)
            return 0;
        const Tile way = b->m_Tile - a->m_Tile;
        return TileMethod::kStraight * (std::abs(way.x) + std::abs(way.z));
    }
    int32_t GetGOnTurn() const { return TileMethod::kTurn; }
    bool CanMove(Tile cell, Tile next) const
    {
        const GuildPoint* point = points.GetGuildPoint(cell);
        return point && point->m_LinkDistance[size_t(Direction8::GetDirectionByOffset(next - cell))] != 0;
    }

    const MapGuildData& points;
};

// The four cells whose points may be the nearest.
std::array<Tile, 4> GetAroundPoints(Tile tile)
{
    constexpr int32_t kSize = MapGuildData::GUILD_POINT_SIZE;
    const auto neighbour = [](int32_t at) { return at / kSize + (at % kSize >= (kSize + 1) / 2 ? 1 : -1); };
    const int32_t x = tile.x / kSize, z = tile.z / kSize, otherX = neighbour(tile.x), otherZ = neighbour(tile.z);
    return {{{x, z}, {otherX, z}, {x, otherZ}, {otherX, otherZ}}};
}

void AppendWithoutEnd(SearchPath::Path& path, const SearchPath::Path& more)
{
    if (!more.empty())
        path.insert(path.end(), more.begin(), more.end() - 1);
}

} // namespace

bool SearchPath::SearchTilePath(Tile start, Tile end, Path& path, int32_t maxStep, bool ignoreEndForbidden) const
{
    path.clear();
    return m_Map.Data() && Searcher().Search(start, end, path, WalkMethod{{m_Map.Data()->m_LogicData}, m_Map}, maxStep,
                                             ignoreEndForbidden);
}

bool SearchPath::SearchGuildPath(Tile startCell, Tile endCell, Path& path) const
{
    path.clear();
    return m_Map.Data() &&
           Searcher().Search(startCell, endCell, path, GuildMethod{m_Map.Data()->m_GuildData}, 0, false);
}

const GuildPoint* SearchPath::PointOf(Tile cell) const
{
    return m_Map.Data()->m_GuildData.GetGuildPoint(cell);
}

// ---- Near and far

struct SearchPath::FarRoute {
    Path head, cells, tail; // to the first point, from point to point, from the last one
};

bool SearchPath::TrySearchPath(Tile start, Tile end, int32_t distance, Path& path, bool ignoreForbid) const
{
    path.clear();
    if (m_Map.GetLogicWidth() <= 0 || m_Map.GetLogicHeight() <= 0)
        return false;
    end.x = std::clamp(end.x, 0, m_Map.GetLogicWidth() - 1);
    end.z = std::clamp(end.z, 0, m_Map.GetLogicHeight() - 1);
    if (end == start)
        return false;
    if (!ignoreForbid && distance == 0 && m_Map.IsForbid(end)) {
        end = m_Map.FindNearestLine(end, start);
        if (end == Tile::invalid || end == start)
            return false;
    }

    constexpr uint32_t kNearSq = 20 * 20;
    const uint32_t lengthSq = (start - end).LengthSq();
    if (lengthSq <= kNearSq) {
        const bool isThere = SearchTilePath(start, end, path, lengthSq <= 2 ? 2 : kNearSteps, true);
        if (TrimPath(path, end, distance) || isThere)
            return path.size() > 1;
    }

    FarRoute route;
    if (!FindFarRoute(start, end, distance, ignoreForbid, route)) {
        path.clear();
        return false;
    }
    Path joined;
    if (!JoinFarRoute(route, end, joined))
        return false;
    path = std::move(joined);
    TrimPath(path, end, distance);
    return path.size() > 1;
}

bool SearchPath::FindFarRoute(Tile start, Tile end, int32_t distance, bool ignoreForbid, FarRoute& best) const
{
    // The ways to the first points and from the last ones don't depend on each other: each is searched once.
    struct Side {
        Tile cell;
        bool isReached;
        Path way;
    };
    std::vector<Side> last;
    for (const Tile cell : GetAroundPoints(end))
        if (const GuildPoint* point = PointOf(cell)) {
            Side side{cell, false, {}};
            side.isReached = SearchTilePath(point->m_Tile, end, side.way, kNearSteps, true) ||
                             (distance != 0 && TrimPath(side.way, end, distance));
            last.push_back(std::move(side));
        }

    float shortest = std::numeric_limits<float>::max();
    Path head, cells;
    for (const Tile cell : GetAroundPoints(start)) {
        const GuildPoint* point = PointOf(cell);
        if (!point || (!ignoreForbid && m_Map.IsForbid(point->m_Tile)) ||
            !SearchTilePath(start, point->m_Tile, head, kNearSteps, true))
            continue;
        for (const Side& side : last) {
            if (!side.isReached || !SearchGuildPath(cell, side.cell, cells))
                continue;
            if (const float length = CalcGuildPathDistance(cells); length < shortest) {
                shortest = length;
                best = {head, cells, side.way};
            }
        }
    }
    return shortest < std::numeric_limits<float>::max();
}

bool SearchPath::JoinFarRoute(const FarRoute& route, Tile end, Path& path) const
{
    AppendWithoutEnd(path, route.head);
    Path link;
    for (size_t i = 1; i < route.cells.size(); ++i) {
        const GuildPoint *from = PointOf(route.cells[i - 1]), *to = PointOf(route.cells[i]);
        if (!from || !to)
            continue;
        if (!SearchTilePath(from->m_Tile, to->m_Tile, link, kLinkSteps, true) || link.empty())
            return false;
        AppendWithoutEnd(path, link);
    }
    if (route.tail.empty())
        path.push_back(end);
    else
        path.insert(path.end(), route.tail.begin(), route.tail.end());
    return true;
}

// ---- Measures

bool SearchPath::TrimPath(Path& path, Tile end, int32_t distance)
{
    if (distance == 0 || path.size() < 2)
        return false;
    const auto near = std::ranges::find_if(path, [&](Tile tile) { return tile.Distance(end) <= distance; });
    if (near == path.end())
        return false;
    path.erase(near + 1, path.end());
    return true;
}

float SearchPath::CalcPathDistance(const Path& path)
{
    float length = 0;
    for (size_t i = 1; i < path.size(); ++i)
        length += (path[i] - path[i - 1]).Length();
    return length;
}

float SearchPath::CalcGuildPathDistance(const Path& cells) const
{
    float length = 0;
    for (size_t i = 1; i < cells.size(); ++i)
        if (const GuildPoint *from = PointOf(cells[i - 1]), *to = PointOf(cells[i]); from && to)
            length += from->m_LinkDistance[size_t(Direction8::GetDirectionByOffset(to->m_Tile - from->m_Tile))];
    return length;
}

bool SearchPath::CheckLineMove(Tile from, Tile to) const
{
    const Tile way = to - from;
    const int32_t steps = from.Distance(to);
    float x = float(from.x) + 0.5f, z = float(from.z) + 0.5f;
    for (int32_t i = 0; i < steps; ++i) {
        x += float(way.x) / float(steps);
        z += float(way.z) / float(steps);
        if (m_Map.IsForbid({int32_t(x), int32_t(z)}))
            return false;
    }
    return true;
}

void SearchPath::OptimizeTurnPoint(Path& path) const
{
    for (size_t anchor = 0; anchor + 2 < path.size(); ++anchor)
        for (size_t far = path.size() - 1; far >= anchor + 2; --far)
            if (CheckLineMove(path[anchor], path[far])) {
                path.erase(path.begin() + ptrdiff_t(anchor) + 1, path.begin() + ptrdiff_t(far));
                break;
            }
}

// ---- Navigation points of a new map

namespace {

// The largest open region of a cell, as a list of its tiles. One of 60 is large enough.
std::vector<Tile> LargestRegion(const MapLogicData& grid, Tile first)
{
    constexpr int32_t kSize = MapGuildData::GUILD_POINT_SIZE;
    constexpr size_t kEnough = 60;
    std::array<bool, kSize * kSize> seen{};
    std::vector<Tile> best;
    for (int32_t i = 0; i < kSize * kSize; ++i) {
        std::vector<Tile> region;
        const auto visit = [&](Tile tile) {
            const Tile in = tile - first;
            if (in.x < 0 || in.z < 0 || in.x >= kSize || in.z >= kSize || grid.IsForbid(tile) ||
                std::exchange(seen[size_t(in.x + in.z * kSize)], true))
                return;
            region.push_back(tile);
        };
        visit(first + Tile{i % kSize, i / kSize});
        for (size_t next = 0; next < region.size(); ++next)
            for (int32_t direction = 0; direction < 8; ++direction)
                visit(region[next] + Direction8::GetDirectionOffset(eDirection8(direction)));
        if (region.size() > best.size())
            best = std::move(region);
        if (best.size() >= kEnough)
            break;
    }
    return best;
}

Tile MiddleOf(const std::vector<Tile>& region)
{
    glm::dvec2 sum{0};
    for (const Tile tile : region)
        sum += glm::dvec2(tile.x, tile.z);
    const Tile average{int32_t(std::nearbyint(sum.x / double(region.size()))),
                       int32_t(std::nearbyint(sum.y / double(region.size())))};
    return *std::ranges::min_element(region, {}, [&](Tile tile) { return (tile - average).LengthSq(); });
}

} // namespace

void MapGuildData::GenerateGuildPoints(const MapLogicData& grid)
{
    m_SizeX = (grid.TileX() + GUILD_POINT_SIZE - 1) / GUILD_POINT_SIZE;
    m_SizeZ = (grid.TileZ() + GUILD_POINT_SIZE - 1) / GUILD_POINT_SIZE;
    m_GuildPoints.assign(size_t(m_SizeX) * size_t(m_SizeZ), std::nullopt);
    const auto at = [&](Tile cell) -> std::optional<GuildPoint>& {
        return m_GuildPoints[size_t(cell.x) + size_t(cell.z) * size_t(m_SizeX)];
    };
    for (Tile cell; cell.z < m_SizeZ; ++cell.z)
        for (cell.x = 0; cell.x < m_SizeX; ++cell.x)
            if (const auto region = LargestRegion(grid, {cell.x * GUILD_POINT_SIZE, cell.z * GUILD_POINT_SIZE});
                !region.empty())
                at(cell) = GuildPoint{MiddleOf(region), {}};

    SearchPath::Path path;
    for (Tile cell; cell.z < m_SizeZ; ++cell.z)
        for (cell.x = 0; cell.x < m_SizeX; ++cell.x)
            for (const eDirection8 direction :
                 {eDirection8::Up, eDirection8::RightUp, eDirection8::Right, eDirection8::RightDown}) {
                const Tile next = cell + Direction8::GetDirectionOffset(direction);
                if (!GetGuildPoint(cell) || !GetGuildPoint(next) ||
                    !Searcher().Search(at(cell)->m_Tile, at(next)->m_Tile, path, GridMethod{{grid}}, kNearSteps, false))
                    continue;
                const float length = SearchPath::CalcPathDistance(path);
                at(cell)->m_LinkDistance[size_t(direction)] = length;
                at(next)->m_LinkDistance[size_t(Direction8::GetOppositeDirection(direction))] = length;
            }
}
