// How long the ways over tiles are. A search is dear, and whoever fights asks for the same ways frame after frame: an
// answer is kept for as long as nothing on the map has changed.
#pragma once

#include "game/base/singleton.h"
#include "game/scene/tile.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <tuple>

class KnownWays : public Singleton<KnownWays> {
public:
    static constexpr size_t kNone = SIZE_MAX;
    // Tiles from one to the other, kNone without a way that is found within so many looked at. Someone may stand at its
    // end.
    size_t Length(Tile from, Tile to, int32_t most);
    bool Exists(Tile from, Tile to, int32_t most) { return Length(from, to, most) != kNone; }
    uint64_t Searches() const { return m_Searches; } // since the beginning

private:
    friend class Singleton<KnownWays>;
    KnownWays() = default;

    std::map<std::tuple<int32_t, int32_t, int32_t, int32_t, int32_t>, size_t> m_Known;
    uint64_t m_Version = 0, m_Searches = 0;
};
