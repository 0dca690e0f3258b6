// For half a second after something has appeared or changed under the player's finger, a tap is meant for what was
// there before. Whoever shows the new thing begins a glance, and hears no tap until it is over.
#pragma once

#include "game/gui/gui_types.h"

#include <cstdint>
#include <optional>

class FirstGlance {
public:
    void Begin();
    void BeginAtFinger(); // only there: a tap elsewhere has found its new aim
    // Asked when a tap is heard. So many pixels away is elsewhere.
    bool IsOver(int elsewhere = 41) const;

private:
    std::optional<uint32_t> m_began;
    std::optional<RDPoint> m_finger;
};
