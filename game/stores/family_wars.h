// Which families are at war, as seen by the player's own one.
#pragma once

#include "game/base/singleton.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>

class FamilyWars : public Singleton<FamilyWars> {
public:
    struct War {
        bool isRunning = false;
        bool isOurs = false; // the player's family takes part
        std::set<std::string, std::less<>> allies, enemies;
    };
    War m_Castle; // over a castle of the current map
    War m_Family; // between families, anywhere
};
