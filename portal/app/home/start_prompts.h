// What the main screen asks and tells once after each start, one thing after the other. Nothing of it opens over
// another page.
#pragma once

#include "portal/app/core/task.h"

namespace portal {

// The operators' notice, an update or the tip about playing sideways, then the game group's news.
Task<> runStartPrompts();

// The server no longer knows the session. Under the update's dialog this is told after it.
Task<> tellSessionExpired();

} // namespace portal
