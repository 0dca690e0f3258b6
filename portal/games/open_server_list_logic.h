#pragma once

#include "portal/app/core/list_logic.h"
#include "portal/app/home/open_area_cache.h"

namespace portal {

// One of the hall's lists of open servers.
class OpenServerListLogic : public ListLogic<GameInfo> {
public:
    explicit OpenServerListLogic(OpenArea area) : m_area(area) {}

protected:
    Task<List<GameInfo>> loadPage(int page) override;
    size_t fullPage() const override { return 1; } // only an empty page ends the list

private:
    const OpenArea m_area;
};

} // namespace portal
