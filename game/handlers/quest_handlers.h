// What the servers say of the player's quests.
#pragma once

void HandleQuestMessages();
