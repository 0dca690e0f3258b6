// What the central server says of friends, teams and letters. Once each, at start-up.
#pragma once

void HandleFriendMessages();
void HandleMailMessages();
void HandleTeamMessages();
