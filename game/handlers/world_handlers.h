// What the game server says about entering the world, its maps, and leaving.
#pragma once

// Once, at start-up.
void HandleWorldMessages();
