#include "portal/points/points_history.h"

namespace portal {

Task<List<PointsRecord>> PointsHistoryList::loadPage(int page)
{
    const int type = m_type;
    auto reply = co_await api(ep::scoreDetail, type, page);
    co_return std::move(reply.entity);
}

void PointsHistoryLogic::onInit()
{
    adopt(m_balance);
    adopt(m_gained);
    adopt(m_spent);
    for (const auto& list : {m_gained, m_spent})
        m_balance->follow(*list);
}

} // namespace portal
