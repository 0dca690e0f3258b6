// What the servers say in the chat, and what they tell the player.
#pragma once

// Once, at start-up.
void HandleChatMessages();
