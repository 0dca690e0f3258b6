// What the servers say about items, of the player, his hero and others.
#pragma once

// Once, at the start.
void HandleItemMessages();
