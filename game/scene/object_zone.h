// Scenery by its tiles: which of it lies in the square around the player.
#pragma once

#include "game/scene/tile.h"

#include <cstdint>
#include <vector>

class ObjectZone {
public:
    void Enter(int32_t key, Tile tile) { m_Objects.push_back({tile, key}); }
    size_t Count() const { return m_Objects.size(); }

    // Keys within so many tiles on both axes, in the order in which they entered. Standing still costs nothing.
    const std::vector<int32_t>& Refresh(Tile player, int32_t area)
    {
        if (player == m_Player && area == m_Area)
            return m_Near;
        m_Player = player;
        m_Area = area;
        m_Near.clear();
        for (const Object& object : m_Objects)
            if (uint32_t(object.tile.x - player.x + area) <= uint32_t(2 * area) &&
                uint32_t(object.tile.z - player.z + area) <= uint32_t(2 * area))
                m_Near.push_back(object.key);
        return m_Near;
    }

private:
    struct Object {
        Tile tile;
        int32_t key;
    };
    std::vector<Object> m_Objects;
    std::vector<int32_t> m_Near;
    Tile m_Player{10000, 10000};
    int32_t m_Area = -1;
};
