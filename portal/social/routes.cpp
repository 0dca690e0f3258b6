#include "portal/social/routes.h"

#include "portal/social/invite.h"
#include "portal/social/medals.h"
#include "portal/social/rankings.h"
#include "portal/social/share.h"

namespace portal {

std::span<const Route> socialRoutes()
{
    static const Route rows[]{
        {"/user_medal_screen", "social/MedalPage.qml", Login::Yes, make<UserMedalLogic>},
        {"/user_medal_rule_screen", "social/MedalRulesPage.qml", Login::No, make<PageLogic>},
        {"/user_rank_screen", "social/RankPage.qml", Login::No, make<UserRankLogic>},
        {"/user_rank_rule_screen", "social/RankRulesPage.qml", Login::No, make<PageLogic>},
        {"/share_screen", "social/SharePage.qml", Login::No, make<SharePageLogic>},
        {"/invite_make_money_screen", "social/InvitePage.qml", Login::No, make<InviteMakeMoneyLogic>},
    };
    return rows;
}

} // namespace portal
