#include "portal/games/game_lists.h"

#include "portal/app/core/app_context.h"

#include <QRandomGenerator>

namespace portal {

void VersionHallLogic::onInit()
{
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { refresh(); });
    on<ThemeChangedEvent>([this](const ThemeChangedEvent&) { refresh(); });
}

Task<List<GameVersionItem>> VersionHallLogic::loadPage(int page)
{
    const Num package = Num(app().config.packageType);
    const int sortType = sortOption + 1;
    auto reply = co_await api(ep::hallList, package, page, sortType);
    if (page == 1 && !reply.entity.empty())
        searchHint =
            reply.entity[QRandomGenerator::global()->bounded(quint32(reply.entity.size()))].versionName.value_or("");
    co_return std::move(reply.entity);
}

Task<List<FollowedGame>> NewCollectionListViewLogic::loadPage(int page)
{
    auto reply = co_await api(ep::collectionList, page);
    total = reply.count.value_or(0);
    co_return std::move(reply.entity);
}

Task<List<UserCommentItem>> VersionDetailCommentViewLogic::loadPage(int page)
{
    if (page == 1 && !app().isLoggedIn())
        ownComment.reset();
    else if (page == 1) {
        const auto own = co_await api(ep::getVersionComment, versionId);
        ownComment = own.entity;
        if (ownComment)
            ownComment->mine = true;
    }
    const QString sortType = sortsByPlayTime ? "game_length" : "content_time";
    auto reply = co_await api(ep::gameVersionCommentList, versionId, page, sortType);
    List<UserCommentItem>& comments = reply.entity;
    const size_t received = comments.size();
    const auto isOwn = [&](const UserCommentItem& comment) { return ownComment && comment.id == ownComment->id; };
    if (const auto found = std::ranges::find_if(comments, isOwn); found != comments.end()) {
        ownComment->listPosition = (page - 1) * Num(fullPage()) + (found - comments.begin());
        comments.erase(found);
    }
    tellReceived(received);
    co_return std::move(comments);
}

Task<List<UserCommentItem>> UserCommentListViewLogic::loadPage(int page)
{
    const auto& endpoint = m_likedOnes ? ep::allLikeCommentsList : ep::allVersionCommentsList;
    auto reply = co_await api(endpoint, page);
    for (UserCommentItem& comment : reply.entity)
        comment.mine = !m_likedOnes;
    co_return std::move(reply.entity);
}

} // namespace portal
