#include "portal/games/open_server_list_logic.h"

#include "portal/api/http.h"

namespace portal {

Task<List<GameInfo>> OpenServerListLogic::loadPage(int page)
{
    const bool isFirst = page == 1;
    OpenAreaPage loaded = co_await openAreaCache().load(m_area, isFirst, page);
    if (loaded)
        co_return std::move(loaded.rows);
    if (isFirst && rows().count() == 0 && !loaded.rows.empty())
        rows().show(std::move(loaded.rows)); // better than nothing; the load still counts as failed
    throw ApiException(0, "网络不给力，请稍后尝试");
}

} // namespace portal
