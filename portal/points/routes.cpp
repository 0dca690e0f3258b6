#include "portal/points/routes.h"

#include "portal/points/lottery.h"
#include "portal/points/mall.h"
#include "portal/points/missions.h"
#include "portal/points/orders.h"
#include "portal/points/points_centre_logic.h"
#include "portal/points/points_history.h"
#include "portal/points/voucher_pack.h"

namespace portal {
namespace {

template <RecordListLogic::Kind kind>
std::shared_ptr<PageLogic> makeRecords(const Arguments&)
{
    return std::make_shared<RecordListLogic>(kind);
}

std::shared_ptr<PageLogic> makeOldCards(const Arguments& arguments)
{
    constexpr Num redPackets = 3;
    const bool isRed = arguments.value<Num>("type", -1) == redPackets;
    return std::make_shared<RecordListLogic>(isRed ? RecordListLogic::OldRedPackets : RecordListLogic::OldCards);
}

template <int status, bool fromMissions>
std::shared_ptr<PageLogic> makeCoupons(const Arguments&)
{
    return std::make_shared<CouponListLogic>(status, fromMissions);
}

} // namespace

std::span<const Route> pointsRoutes()
{
    static const Route rows[]{
        {"/bonus_points_page", "points/PointsCentrePage.qml", Login::Yes, make<PointsCentreLogic>},
        {"/integral_detail_screen", "points/PointsHistoryPage.qml", Login::No, make<PointsHistoryLogic>},
        {"/integral_mall_screen", "points/MallPage.qml", Login::Yes, make<PointsLogic>},
        {"/my_exchange_screen", "points/RecordsPage.qml", Login::No, makeRecords<RecordListLogic::Exchanges>},
        {"/mall_order_detail_screen", "points/OrderDetailPage.qml", Login::No, make<MallOrderDetailLogic>,
         [] { return QVariantMap{{"orderId", 7001}}; }},
        {"/my_daily_lottery_page", "points/LotteryPage.qml", Login::Yes, make<DailyLotteryLogic>},
        {"/voucher_pack_screen", "points/VoucherPackPage.qml", Login::Yes, make<VoucherPackLogic>},
        {"/voucher_pack_game_coupon_history_screen", "points/CouponsPage.qml", Login::Yes, makeCoupons<2, false>},
        {"/voucher_pack_history_screen", "points/RecordsPage.qml", Login::Yes, makeOldCards},
        {"/mission_game_coupon_screen", "points/CouponsPage.qml", Login::Yes, makeCoupons<1, true>},
        {"/mission_lobby_mine_page", "points/MyMissionsPage.qml", Login::Yes, make<MyMissionsLogic>},
        {"/mission_search_page", "points/MissionSearchPage.qml", Login::No, make<MissionSearchLogic>},
    };
    return rows;
}

} // namespace portal
