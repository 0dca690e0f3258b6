// What the player is told outside his windows, each kind in its place.
#pragma once

#include "game/base/door.h"

#include <string>
#include <string_view>

enum class PromptKind : uint8_t;

struct Prompts {
    // The prompt of that number, or another text in its place. Nothing for a number that there isn't.
    static void Show(uint32_t code, std::string_view text = {});
    static void Show(PromptKind kind, const std::string& text);

    // Set by who shows them.
    static inline Door<void(const std::string& text)> AddSysMsg{"lines of the system over the scene"};
};
