// Talk with one player, begun from any window that names him. The chat's room fills it in.
#pragma once

#include "game/base/door.h"

#include <string>

struct PrivateTalk {
    static inline Door<void(const std::string& name)> Start{"private talk from elsewhere"};
};
