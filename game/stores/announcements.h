// What the servers tell everybody, in texts that move over the scene. Whoever isn't in the world yet misses it.
#pragma once

#include "game/base/door.h"

#include <cstdint>
#include <string>

struct Announcement {
    std::string text;
    uint8_t passes = 1;                 // 0 is 256 of them
    int speed = 2;                      // units in an update
    int foreground = 0, background = 0; // numbers of colours, where the scripts want them
};

struct Announcements {
    static inline Door<void(const Announcement&)> RunOnTop{"announcements at the top"};        // one after the other
    static inline Door<void(const Announcement&)> RunAcross{"announcements across the scene"}; // many at once
    static inline Door<void(const std::string&)> Rise{"announcements that rise and fade"};
    static inline Door<void(const std::string&)> AddLine{"short lines of the servers"}; // each one, equal or not
};
