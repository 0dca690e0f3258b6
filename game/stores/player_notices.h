// Boxes that the stores open. Set by the room of boxes.
#pragma once

#include "game/base/door.h"

#include <functional>
#include <string>

struct PlayerNotices {
    // A box with a text until it is closed, and a question. An empty call does nothing.
    static inline Door<void(const std::string& text)> Tell{"message boxes"};
    using Answer = std::function<void()>;
    static inline Door<void(const std::string& text, Answer ok, Answer cancel)> Ask{"questions"};
};
