// What the servers say in the chat, and what they tell the player.
#pragma once

#include "game/base/door.h"

#include <string>

// Once, at start-up.
void HandleChatMessages();

struct ChatHandlers {
    // Set by the settings, and by the window that shows such lines.
    static inline Door<bool()> AreSystemLinesOff{"whether the player wants lines of the system in the chat"};
    static inline Door<void(const std::string& text)> AddSysMsg{"lines of the system over the scene"};
};
