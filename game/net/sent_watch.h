// Who looks at each message before it is sent, connected or not.
#pragma once

#include "game/protocol/layout.h"

#include <functional>

struct SentWatch {
    static inline std::function<void(const protocol::Layout& layout, const void* message)> See;
};
