// The manager of the map that the player is on.
#pragma once

#include "game/framework/managers.h"

#include <cstdint>
#include <string>

class GameSceneManager : public Manager {
public:
    void OnEnterGame() {}
    void OnExitGame() {}
    bool OnEnterMap(const std::string& logic, uint64_t mapcode); // false when the map can't be loaded
    void OnLowMemory() {}
    bool IsSceneLoading() const { return false; }
};
