// The servers that the user has played, one group for each game.
#pragma once

#include "portal/api/endpoints/games.h"
#include "portal/api/sensitive_words.h"

namespace portal {

MODEL(PlayedGroup, (Num, groupId), (Text, mainAgentName), (Text, gmtModify), (Num, mainAgentId), (Num, gameInfoId),
      (Text, iconUrl), (List<PlayedGame>, entries), (Local<Flag>, expanded))

// Groups in the order in which they first appear, and an empty one that closes a list with any. Names of servers of
// other games than the current one are masked.
List<PlayedGroup> groupPlayedGames(const List<PlayedGame>& games, const SensitiveWords& words);

} // namespace portal
