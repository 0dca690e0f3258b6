// The colours of a chat line that belongs to no channel. The chat window keeps them, and scripts may change them there.
#pragma once

#include "game/base/door.h"

#include <cstdint>

struct LineColours {
    uint32_t text = 0, fill = 0;

    static inline Door<LineColours()> OfNoChannel{"the colours of chat lines"};
};
