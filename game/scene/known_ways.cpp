#include "game/scene/known_ways.h"

#include "game/framework/managers.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/search_path.h"

size_t KnownWays::Length(Tile from, Tile to, int32_t most)
{
    constexpr size_t kMany = 4096;
    const Map& map = Managers::Scene()->Map;
    if (m_Version != map.WaysVersion() || m_Known.size() > kMany) {
        m_Known.clear();
        m_Version = map.WaysVersion();
    }
    const auto [known, isNew] = m_Known.try_emplace({from.x, from.z, to.x, to.z, most}, size_t(0));
    if (isNew) {
        ++m_Searches;
        SearchPath::Path path;
        known->second = SearchPath(map).SearchTilePath(from, to, path, most, true) ? path.size() : kNone;
    }
    return known->second;
}
