// For half a second after something has appeared or changed under the player's finger, a tap is meant for what was
// there before. Whoever shows the new thing begins a glance, and hears no tap until it is over. Scripts don't wait.
#pragma once

#include "game/gui/gui_types.h"

#include <cstdint>
#include <optional>

class FirstGlance {
public:
    static constexpr uint32_t kLasts = 500; // milliseconds

    void Begin();
    // Only there: a tap elsewhere has found its new aim. Shorter where tap after tap may be meant.
    void BeginAtFinger(uint32_t lasts = kLasts);
    // Asked when a tap is heard. So many pixels away is elsewhere.
    bool IsOver(int elsewhere = 41) const;

private:
    std::optional<uint32_t> m_began;
    uint32_t m_lasts = kLasts;
    std::optional<RDPoint> m_finger;
};
