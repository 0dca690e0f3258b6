// Typed lines that begin with "@": some are for the client itself, "@@…" for the scripts, the others for the game
// masters' server.
#pragma once

#include "game/base/door.h"

#include <string_view>

class RDWndBase;

// False for what is to be said. Some hide the chat.
bool DoChatCommand(std::string_view text, RDWndBase& chat);

struct ChatCommands {
    static inline Door<void()> SwitchDebugMode{"the scene's tiles as a command"};
    static inline Door<void()> ReloadScripts{"loading the scripts anew as a command"};
    static inline Door<void()> BackToLogin{"going back to the log-in as a command"};
};
