// Points, the mall, coupons and the task hall.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

MODEL(PlayerScore, (Must<Num>, score))
MODEL(SignInDay, (Must<Text>, signInDate), (Must<Num>, signInScore), (Must<Num>, signInStatus))
MODEL(SignInDetail, (Must<Num>, continuitySignIn), (Must<List<SignInDay>>, signInResVOList), (Must<Num>, todayScore),
      (Must<Num>, tomorrowScore), (Must<Num>, cumulativeTimes))
MODEL(PointsTask, (Must<Num>, id), (Must<Num>, rewardScore), (Must<Num>, status), (Must<Text>, taskName),
      (Must<Num>, taskType))
MODEL(PointsTaskList, (Must<List<PointsTask>>, taskListResBOList))
MODEL(PointsRecord, (Text, createTime), (Text, remark), (Num, score))
MODEL(PointsSummary, (Flag, luckDrawUpdate), (Flag, mallUpdate), (Int, score), (Int, todayScore),
      (Flag, todayScoreFlag), (Int, incompleteScore))
MODEL(UserSwitch, (Int, scoreMessageSwitch))

MODEL(CommodityTypeDesc, (Num, commodityType), (Text, commodityDes))
MODEL(MallCommodity, (Text, commodityImage), (Text, commodityName), (Num, effectiveDay), (Num, effectiveType),
      (Num, exchangeTimes), (Num, exchangeType), (Num, id), (Real, scorePrice), (Num, stock), (Num, gameInfoId),
      (Num, stockType), (Num, commodityType))
MODEL(ExchangeRecord, (Text, commodityImage), (Text, commodityName), (Text, createTime), (Text, effectiveEndTime),
      (Num, effectiveDay), (Num, effectiveType), (Num, commodityType), (Num, equipmentDuration), (Num, id),
      (Num, receiveType), (Num, gameInfoId), (Num, commodityUseType), (Real, costScore))
MODEL(MallOrderDetail, (Text, address), (Text, commodityImage), (Text, commodityName), (Num, commodityType),
      (Text, courierCompany), (Text, courierNumber), (Text, createTime), (Num, id), (Text, orderId), (Text, phone),
      (Text, receiveTime), (Num, scoreValue), (Text, userName), (Text, couponOrderId), (Num, receiveType))
MODEL(PrizeCouponReceipt, (Must<Num>, couponId))
MODEL(DeliveryAddress, (Must<Text>, address), (Must<Text>, phone), (Must<Text>, userName))
MODEL(VoucherCounts, (Num, couponCount), (Num, couponToExpiredCount), (Num, packetCount), (Num, packetToExpiredCount),
      (Num, voucherCount), (Num, voucherToExpiredCount))
MODEL(GameCouponRecord, (Num, source), (Num, advertId), (Num, agentId), (Text, agentName), (Num, amount),
      (Text, appOemUrl), (Num, groupId), (Text, groupName), (Num, id), (Text, pcOemUrl), (Num, platformUserId),
      (Num, serverId), (Text, serverName), (Num, status), (Num, type), (Text, useEndTime), (Text, useStartTime),
      (Text, serverEffects), (Text, userName), (Text, commodityName), (Num, userId), (Num, moneyChang))

// How far a task of the hall has come; what the backend calls "status".
enum class MissionState { NOT_START, JOIN_NOW, JOINED, COMPLETED, EXPIRED, EMPTY };

MODEL(MissionSummary, (Num, id), (Num, agentId), (Text, agentName), (Num, groupId), (Text, groupName), (Num, advertId),
      (Num, serverId), (Text, serverName), (Text, rewardDetail), (Num, rewardNumber), (Num, receivedRewardNumber),
      (Text, taskExplain), (List<Text>, labelName), (Num, status))
MODEL(MissionTask, (Num, advertId), (Num, agentId), (Text, agentName), (Text, appOemUrl), (Num, groupId),
      (Text, groupName), (Num, id), (Num, taskId), (Text, pcOemUrl), (Num, receivedRewardNumber), (Text, rewardDetail),
      (Num, rewardNumber), (Num, serverId), (Text, serverName), (Num, status), (Text, taskCompleteTime),
      (Text, taskEndTime), (Text, taskExplain), (Text, taskStartTime))
MODEL(MissionDetail, (Num, advertId), (Num, agentId), (Text, agentName), (Text, appOemUrl), (Num, gameExperienceFlag),
      (Num, gameExperienceTime), (Num, gameLevelFlag), (Num, gameLevelTime), (Num, gameNowExperienceTime),
      (Num, gameNowLevelTime), (Num, groupId), (Text, groupName), (Num, id), (Text, pcOemUrl),
      (Num, receivedRewardNumber), (Text, rewardDetail), (Num, rewardNumber), (Num, serverId), (Text, serverName),
      (Num, status), (Text, taskCompleteTime), (Text, taskEndTime), (Text, taskExplain), (Text, taskGetEndTime),
      (Text, taskGetStartTime), (Text, taskStartTime))

namespace ep {

inline constexpr Endpoint<Int> getPlayerScore{.path = "/smallTarget/score/getPlayerScore"};
inline constexpr Endpoint<PointsSummary> scorePageDetail{.path = "/smallTarget/score/scorePageDetail", .fail = Rethrow};
inline constexpr Endpoint<PlayerScore> signIn{.path = "/smallTarget/score/signIn", .spends = true};
inline constexpr Endpoint<SignInDetail> signInDetail{.path = "/smallTarget/score/signInDetail"};
inline constexpr Endpoint<PointsTaskList> taskList{.path = "/smallTarget/score/taskList"};
inline constexpr Endpoint<PlayerScore> receiveScore{
    .path = "/smallTarget/score/receiveScore", .body = "taskId", .spends = true};
inline constexpr Endpoint<List<PointsRecord>> scoreDetail{
    .path = "/smallTarget/score/scoreDetail", .body = "scoreType pageStart pageSize=20", .fail = Rethrow};
inline constexpr Endpoint<List<Text>> pollMessage{.path = "/smallTarget/score/pollMessage"};
inline constexpr Endpoint<UserSwitch> queryUserSwitch{.path = "/qvx/user/queryUserSwitch", .fail = Rethrow};
inline constexpr Endpoint<Anything> userSwitch{
    .path = "/qvx/user/userSwitch", .body = "scoreMessageSwitch", .fail = Rethrow};

inline constexpr Endpoint<List<CommodityTypeDesc>> mallCommodity{.path = "/smallTarget/score/mallCommodity",
                                                                 .fail = Rethrow};
inline constexpr Endpoint<List<MallCommodity>> mallList{
    .path = "/smallTarget/score/mallList", .body = "pageSize=20 pageStart commodityType", .fail = Rethrow};
inline constexpr Endpoint<ExchangeRecord> confirmExchangeV2{
    .path = "/smallTarget/score/confirmExchangeV2", .body = "id", .fail = Rethrow, .spends = true};
inline constexpr Endpoint<List<ExchangeRecord>> scoreOrderList{
    .path = "/smallTarget/score/scoreOrderList", .body = "source pageStart pageSize=20", .fail = Rethrow};
inline constexpr Endpoint<MallOrderDetail> orderDetail{
    .path = "/smallTarget/score/orderDetail", .body = "id", .fail = Rethrow};
inline constexpr Endpoint<Flag> scoreOrderReceive{
    .path = "/smallTarget/score/scoreOrderReceive", .body = "*", .fail = Rethrow, .spends = true};
inline constexpr Endpoint<PrizeCouponReceipt> scoreOrderReceiveV2{
    .path = "/smallTarget/score/scoreOrderReceiveV2", .body = "id", .fail = Rethrow, .toast = true, .spends = true};
inline constexpr Endpoint<DeliveryAddress> getAddress{.path = "/smallTarget/score/getAddress", .body = "commodityType"};
inline constexpr Endpoint<VoucherCounts> cardCount{.path = "/smallTarget/score/cardCount", .body = "{}"};
inline constexpr Endpoint<List<ExchangeRecord>> cardList{
    .path = "/smallTarget/score/cardList", .body = "commodityType pageStart pageSize=20 receiveType", .fail = Rethrow};

inline constexpr Endpoint<List<MissionSummary>> taskHallList{
    .path = "/app/task/hall/list", .body = "pageSize=20 pageStart searchName? labelTypeId?", .fail = Rethrow};
inline constexpr Endpoint<MissionDetail> details{.path = "/app/task/hall/details", .body = "id", .fail = Rethrow};
inline constexpr Endpoint<MissionTask> joinTask{
    .path = "/app/task/hall/joinTask", .body = "id", .fail = Rethrow, .spends = true};
inline constexpr Endpoint<List<MissionTask>> myTaskList{
    .path = "/app/task/hall/myTaskList", .body = "status pageSize=20 pageStart", .fail = Rethrow};
inline constexpr Endpoint<Anything> receiveTaskAward{
    .path = "/app/task/hall/receiveTaskAward", .body = "id", .fail = Rethrow, .spends = true};
// Source 1 are the coupons from missions, -1 all.
inline constexpr Endpoint<List<GameCouponRecord>> myCouponList{
    .path = "/app/task/hall/myCouponList", .body = "pageStart pageSize=20 status source", .fail = Rethrow};
inline constexpr Endpoint<GameCouponRecord> useCouponDetail{
    .path = "/app/task/hall/useCouponDetail", .body = "id serverId?", .fail = Rethrow};
// The last argument is the platform user whom the coupon serves.
inline constexpr Endpoint<Anything> useCoupon{.path = "/app/task/hall/useCoupon",
                                              .body = "id sign unixtime serverId playId",
                                              .sign = "couponKey unixtime !platformUserId id",
                                              .stamp = Stamp::Text,
                                              .fail = Rethrow,
                                              .spends = true};

} // namespace ep
} // namespace portal
