#include "portal/games/game_lists.h"

namespace portal {

Task<List<FollowedGame>> NewCollectionListViewLogic::loadPage(int page)
{
    auto reply = co_await api(ep::collectionList, page);
    total = reply.count.value_or(0);
    co_return std::move(reply.entity);
}

} // namespace portal
