// Who looks at each message before it is sent, connected or not.
#pragma once

#include "game/protocol/layout.h"

#include <cstdint>
#include <functional>

struct SentWatch {
    static inline std::function<void(const protocol::Layout& layout, const void* message)> See;
    static inline uint64_t Hero = 0; // in whose name it goes; 0 is the player
};
