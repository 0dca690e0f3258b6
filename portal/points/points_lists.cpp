#include "portal/points/points_lists.h"

#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

namespace portal {

void PointsLogic::onReady()
{
    refresh();
    spawn([this] { return loadCommodityTypes(); });
}

Task<> PointsLogic::loadCommodityTypes()
{
    const auto types = co_await api(ep::mallCommodity);
    commodityTypes = types.entity;
}

Task<List<MallCommodity>> PointsLogic::loadPage(int page)
{
    if (page == 1) {
        const auto score = co_await api(ep::getPlayerScore);
        balance = score.entity;
    }
    auto reply = co_await api(ep::mallList, page, commodityType);
    co_return std::move(reply.entity);
}

Task<List<ExchangeRecord>> ExchangeRecordListLogic::loadPage(int page)
{
    auto reply = co_await api(ep::scoreOrderList, m_source, page);
    co_return std::move(reply.entity);
}

Task<List<GameCouponRecord>> CouponListLogic::loadPage(int page)
{
    auto reply = co_await api(ep::myCouponList, page, m_status, m_source);
    co_return std::move(reply.entity);
}

Task<List<PlayedGroup>> CouponServerChooserLogic::loadPage(int page)
{
    if (page > 1) // all come at once
        co_return List<PlayedGroup>();
    co_await loadSensitiveWords();
    const auto reply = co_await api(ep::choiceServer, m_couponId);
    co_return groupPlayedGames(reply.entity, userState().sensitiveWords);
}

Task<List<MissionSummary>> MissionListLogic::loadPage(int page)
{
    auto reply = co_await api(ep::taskHallList, page, searchName, labelTypeId);
    co_return std::move(reply.entity);
}

Task<List<MissionTask>> MissionLobbyMineViewLogic::loadPage(int page)
{
    const int status = tab + 1;
    auto reply = co_await api(ep::myTaskList, status, page);
    co_return std::move(reply.entity);
}

} // namespace portal
