// Small values that the scripts keep for each role, numbers and texts by key, also over restarts. Main thread only.
#pragma once

#include "game/util/values/custom_map.h"

#include <string>

struct PlayerSelfCustomData {
    CustomMap values;

    // Of the role in the world.
    static PlayerSelfCustomData& Own();

    // Adds what the role's file holds, and tells the scripts. A file that can't be read stays under another name.
    void Load(const std::string& role);
    bool Save(const std::string& role) const;
};
