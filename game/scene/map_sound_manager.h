// The sounds of a place: each plays while the player is near it. Main thread only.
#pragma once

#include "game/base/singleton.h"
#include "game/scene/map_data.h"

#include <cstdint>
#include <optional>
#include <vector>

class Map;

class MapSoundManager : public Singleton<MapSoundManager> {
public:
    // Another map: its sounds take the place of those that were there. Also for a map that was visited before.
    void Enter(const Map& map);
    void Leave();
    void Update();

private:
    struct Playing {
        int32_t m_SoundID = 0; // 0 until the player comes near
        std::optional<glm::vec3> Pos;
    };

    const Map* m_Map = nullptr;
    std::vector<Playing> m_Playing; // beside the map's list
};
