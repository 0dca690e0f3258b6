// What the servers say in the chat, and what they tell the player.
#pragma once

#include "game/base/door.h"

// Once, at start-up.
void HandleChatMessages();

struct ChatHandlers {
    // Set by the settings.
    static inline Door<bool()> AreSystemLinesOff{"whether the player wants lines of the system in the chat"};
};
