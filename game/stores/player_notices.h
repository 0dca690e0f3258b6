// What the player is told beside his windows. Empty doors say what is missing.
#pragma once

#include "game/base/door.h"

#include <functional>
#include <string>

struct PlayerNotices {
    // A line of the system in the chat.
    static inline Door<void(const std::string& text)> AddTempSystemInfo{"lines of the system in the chat"};
    // The prompt of that number.
    static inline Door<void(int prompt)> ShowMessage{"prompts"};

    // A box with a text until it is closed, and a question. An empty call does nothing.
    static inline Door<void(const std::string& text)> Tell{"message boxes"};
    using Answer = std::function<void()>;
    static inline Door<void(const std::string& text, Answer ok, Answer cancel)> Ask{"questions"};
};
