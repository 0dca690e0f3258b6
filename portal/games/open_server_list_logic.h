#pragma once

#include "portal/app/core/list_logic.h"
#include "portal/app/home/open_area_cache.h"

namespace portal {

// One of the hall's lists of open servers.
class OpenServerListLogic : public ListLogic<GameInfo> {
public:
    OpenServerListLogic(OpenAreaCache& cache, OpenArea area) : m_cache(cache), m_area(area) {}

protected:
    Task<List<GameInfo>> loadPage(int page) override;
    size_t fullPage() const override { return 1; } // only an empty page ends the list

private:
    OpenAreaCache& m_cache;
    const OpenArea m_area;
};

} // namespace portal
