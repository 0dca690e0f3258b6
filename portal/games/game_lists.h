// Lists about games that are loaded page by page. Each page's own steps grow with its page.
#pragma once

#include "portal/api/endpoints/games.h"
#include "portal/api/endpoints/hall.h"
#include "portal/api/endpoints/social.h"
#include "portal/app/core/list_logic.h"

namespace portal {

class VersionHallLogic : public ListLogic<GameVersionItem> {
public:
    int sortOption = 0;
    Text searchHint; // a version's name, for the hall's search box

    void onInit() override;

protected:
    Task<List<GameVersionItem>> loadPage(int page) override;
};

class NewCollectionListViewLogic : public ListLogic<FollowedGame> {
public:
    Num total = 0;

protected:
    Task<List<FollowedGame>> loadPage(int page) override;
    size_t fullPage() const override { return 100; }
};

// A version's comments. The user's own one stands above the list, not in it.
class VersionDetailCommentViewLogic : public ListLogic<UserCommentItem> {
public:
    explicit VersionDetailCommentViewLogic(Num versionId) : versionId(versionId) {}

    const Num versionId;
    bool sortsByPlayTime = false;
    std::optional<UserCommentItem> ownComment;

protected:
    Task<List<UserCommentItem>> loadPage(int page) override;
    bool firstPageEnds(size_t received) const override { return received < fullPage(); }
};

// The comments that the user liked, or wrote.
class UserCommentListViewLogic : public ListLogic<UserCommentItem> {
public:
    explicit UserCommentListViewLogic(bool likedOnes) : m_likedOnes(likedOnes) {}

protected:
    Task<List<UserCommentItem>> loadPage(int page) override;
    bool firstPageEnds(size_t received) const override { return received == 0; }

private:
    const bool m_likedOnes;
};

} // namespace portal
