#include "portal/games/routes.h"

#include "portal/games/comment_editor.h"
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
    };
    return rows;
}

} // namespace portal
