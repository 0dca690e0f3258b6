#include "portal/games/routes.h"

#include "portal/games/comment_editor.h"
#include "portal/games/followed_games.h"
#include "portal/games/played_list.h"
#include "portal/games/user_comments.h"
#include "portal/games/version_detail.h"

namespace portal {

std::span<const Route> gameRoutes()
{
    static const Route rows[]{
        {"/version_detail_screen", "games/VersionDetailPage.qml", Login::No, make<VersionDetailViewLogic>,
         [] {
             return QVariantMap{{"versionId", 101}};
         }},
        {"/version_detail_modify_comment_screen", "games/CommentEditPage.qml", Login::Yes, make<CommentEditLogic>,
         [] {
             return QVariantMap{{"versionId", 101}};
         }},
        {"/user_comment_list_screen", "games/UserCommentsPage.qml", Login::Yes, make<UserCommentsLogic>},
        {"played_list_screen", "games/PlayedListPage.qml", Login::Yes, make<PlayedListLogic>},
        {"collection_list_screen", "games/FollowedGamesPage.qml", Login::Yes, make<FollowedGamesLogic>},
    };
    return rows;
}

} // namespace portal
