#include "portal/games/played_groups.h"

#include "portal/api/identity.h"

namespace portal {

List<PlayedGroup> groupPlayedGames(const List<PlayedGame>& games, const SensitiveWords& words)
{
    List<PlayedGroup> groups;
    const Num ownGroup = currentGroupId();
    for (PlayedGame game : games) {
        if (game.groupId != ownGroup)
            game.serverName = words.masked(game.serverName.value_or(""));
        auto group = std::ranges::find(groups, game.groupId, &PlayedGroup::groupId);
        if (group == groups.end()) {
            PlayedGroup made;
            made.groupId = game.groupId;
            made.mainAgentName = game.mainAgentName;
            made.gmtModify = game.gmtModify;
            made.mainAgentId = game.mainAgentId;
            made.gameInfoId = game.gameInfoId;
            made.iconUrl = game.iconUrl;
            made.entries.emplace();
            group = groups.insert(group, made);
        }
        group->entries->push_back(game);
    }
    if (!groups.empty())
        groups.emplace_back();
    return groups;
}

} // namespace portal
