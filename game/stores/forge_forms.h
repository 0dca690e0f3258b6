// What the servers' forms have to say to the forge. Its room fills this in.
#pragma once

#include "game/base/door.h"

#include <string>

struct ForgeForms {
    // Opens the window of that form, or does what the form tells. False for one that has nothing to do with the forge.
    static inline Door<bool(const std::string& form, const std::string& content)> Show{"the forge"};
    // What became of a request; the result is empty when it was done. True when scripts needn't hear of it.
    static inline Door<bool(const std::string& form, const std::string& result)> Answer{"answers to the forge"};
    // The connection was lost and is back: what was asked before gets no answer.
    static inline Door<void()> Forget{"requests to the forge after a lost connection"};
};
