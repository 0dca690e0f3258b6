// What the login server hands out for this login.
#pragma once

#include "game/base/singleton.h"

#include <cstdint>
#include <vector>

class GameDataManager : public Singleton<GameDataManager> {
public:
    std::vector<uint8_t> RandKey{0}; // one byte until the first random key arrives
};
