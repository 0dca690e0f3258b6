// What plays over a thing that lies on the ground, by how valuable its template says it is (TipDrop). Scripts set it.
#pragma once

#include <array>
#include <cstdint>

struct GroundItemEffect {
    int64_t image = 0; // of the magic effect; 0 for none
    int x = 0, y = 0;  // hundredths of a tile, to the east and south

    // None for a number that no template can have.
    static GroundItemEffect* At(int tipDrop)
    {
        return tipDrop >= 0 && tipDrop < int(s_all.size()) ? &s_all[size_t(tipDrop)] : nullptr;
    }

private:
    static std::array<GroundItemEffect, 256> s_all;
};
inline std::array<GroundItemEffect, 256> GroundItemEffect::s_all;
