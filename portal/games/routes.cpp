#include "portal/games/routes.h"

#include "portal/api/api_client.h"
#include "portal/games/comment_editor.h"
#include "portal/games/followed_games.h"
#include "portal/games/game_intro.h"
#include "portal/games/played_list.h"
#include "portal/games/search.h"
#include "portal/games/user_comments.h"
#include "portal/games/version_detail.h"

namespace portal {
namespace {

QVariantMap sampleAgent()
{
    AgentEntry entry;
    entry.agentId = 5;
    entry.groupId = 11;
    entry.groupName = "浮灯·初渡版";
    entry.oemUrl = apiClient().address(Service::Reports) + "/publisher/mobile/fudeng/OemServerList.xml";
    entry.serverId = 71;
    entry.source = PageSource::ADS_ITEM;
    return entry.arguments();
}

QVariantMap sampleAdvert()
{
    AdvertisedGame shown;
    shown.game.groupId = shown.advert.groupId = 11;
    shown.game.groupName = shown.advert.agentName = "浮灯·初渡版";
    shown.game.gameInfoTypeId = 23;
    shown.game.retroUrl = "1";
    shown.game.isSupportCloud = 1;
    shown.advert.gameServerName = "浮灯一区";
    shown.advert.startTime = "2026-05-01 10:00:00";
    shown.advert.advertDesc = "夜里放灯，白天赶集。";
    shown.advert.collectionNumber = 12345;
    return shown.arguments();
}

} // namespace

std::span<const Route> gameRoutes()
{
    static const Route rows[]{
        {"/version_detail_screen", "games/VersionDetailPage.qml", Login::No, make<VersionDetailViewLogic>,
         [] { return QVariantMap{{"versionId", 101}}; }},
        {"/version_detail_modify_comment_screen", "games/CommentEditPage.qml", Login::No, make<CommentEditLogic>,
         [] { return QVariantMap{{"versionId", 101}}; }},
        {"/server_detail_screen", "games/AgentDetailPage.qml", Login::No, make<AgentDetailLogic>, sampleAgent},
        {"/agent_detail_screen", "games/GameIntroPage.qml", Login::No, make<GameIntroLogic>, sampleAdvert},
        {"/search_screen", "games/SearchPage.qml", Login::No, make<GameSearchLogic>},
        {"/search_agent_screen", "games/SearchPage.qml", Login::No, make<AgentSearchLogic>},
        {"/user_comment_list_screen", "games/UserCommentsPage.qml", Login::Yes, make<UserCommentsLogic>},
        {"played_list_screen", "games/PlayedListPage.qml", Login::Yes, make<PlayedListLogic>},
        {"collection_list_screen", "games/FollowedGamesPage.qml", Login::Yes, make<FollowedGamesLogic>},
    };
    return rows;
}

} // namespace portal
