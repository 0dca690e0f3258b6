// What the game server says about entering the world, its maps, and leaving.
#pragma once

#include "game/base/door.h"

// Set by it.
inline Door<void()> OpenMainInterface{"the main interface"};

// Once, at start-up.
void HandleWorldMessages();
