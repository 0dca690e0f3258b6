// Lists about games that are loaded page by page. Each page's own steps grow with its page.
#pragma once

#include "portal/api/endpoints/hall.h"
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

} // namespace portal
