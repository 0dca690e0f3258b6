// Ways for walking: straight over tiles to what is near, over the map's navigation points to what is far. A path begins
// with its start; every step is taken as it stands. Main thread only.
#pragma once

#include "game/scene/map_data.h"

#include <vector>

class Map;

class SearchPath {
public:
    using Path = std::vector<Tile>;

    explicit SearchPath(const Map& map) : m_Map(map) {}

    // Over tiles. False with a path to the nearest tile that was seen when the end can't be reached within so many
    // tiles looked at; true without a path from a tile to itself. A blocked end counts as open with
    // `ignoreEndForbidden`.
    bool SearchTilePath(Tile start, Tile end, Path& path, int32_t maxStep, bool ignoreEndForbidden) const;
    // Over the cells of navigation points.
    bool SearchGuildPath(Tile startCell, Tile endCell, Path& path) const;

    // The whole planner: a way that comes within `distance` of the end; 0 is onto it. A blocked end is moved towards
    // the start unless `ignoreForbid`. A false answer may come with a path that leads part of the way.
    bool TrySearchPath(Tile start, Tile end, int32_t distance, Path& path, bool ignoreForbid) const;

    // Cuts the path behind the first tile that is near enough; false when none is.
    static bool TrimPath(Path& path, Tile end, int32_t distance);
    static float CalcPathDistance(const Path& path);
    float CalcGuildPathDistance(const Path& cells) const;

    // Whether one may walk straight from `from`, which isn't looked at.
    bool CheckLineMove(Tile from, Tile to) const;
    // Leaves out the corners between which one may walk straight.
    void OptimizeTurnPoint(Path& path) const;

private:
    struct FarRoute;
    const GuildPoint* PointOf(Tile cell) const;
    bool FindFarRoute(Tile start, Tile end, int32_t distance, bool ignoreForbid, FarRoute& best) const;
    bool JoinFarRoute(const FarRoute& route, Tile end, Path& path) const;

    const Map& m_Map;
};
