// Lists about games that are loaded page by page. Each page's own steps grow with its page.
#pragma once

#include "portal/api/endpoints/games.h"
#include "portal/app/core/list_logic.h"

namespace portal {

class NewCollectionListViewLogic : public ListLogic<FollowedGame> {
public:
    Num total = 0;

protected:
    Task<List<FollowedGame>> loadPage(int page) override;
    size_t fullPage() const override { return 100; }
};

} // namespace portal
