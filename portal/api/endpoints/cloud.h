// Cloud devices, which play on while the phone rests.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

MODEL(CloudGameType, (Num, gameType), (Text, gameTypeName), (Text, packageDesc), (Text, gameTypeImgLight),
      (Text, gameTypeImgDark), (Num, lightWidth), (Num, lightHeight), (Num, darkWidth), (Num, darkHeight))
MODEL(PlatformUserIds, (Num, platformUserId), (Text, platformUserName), (Num, qvxUserId), (Text, qvxUserName))
MODEL(CloudBattleReport, (Num, addExpCount), (Num, addGoldCount), (Num, itemCount), (Num, killMonsterCount),
      (Num, levelUpNum), (List<Text>, locationList), (Num, onHookSeconds), (Text, onHookStartTime),
      (Num, resourceStatus), (Num, spaceResourceId), (Text, statsTime), (Text, traceId))
MODEL(CloudDevice, (Text, expireTime), (Text, gameGroupDir), (Num, gameGroupId), (Num, gameServerId),
      (Text, gameServerName), (Text, headIcon), (Num, onHookSeconds), (Text, remark), (Text, roleName),
      (Text, serverResourceExtIp), (Num, serverResourceId), (Num, canUpgrade), (Text, serverResourceInnerIp),
      (Num, spaceInfoId), (Text, spaceName), (Num, spaceResourceId), (Num, spaceResourceStatus), (Num, spaceStatus),
      (Text, startTime), (Num, userId), (Num, startNum), (Num, spaceHistoryId), (Text, gameName), (Text, iconUrl),
      (Text, onHookStartTime), (Text, onHookEndTime), (List<Text>, rollingList), (Num, job), (Num, gender),
      (Num, purchaseType), (PlatformUserIds, userInfo),
      (CloudBattleReport, battleReport, "CloudGamesBattleReportResponse"), (Text, oemUrl), (Num, rptStatsStatus),
      (Num, gameType), (Text, traceId), (Lenient, canRenew), (Local<Flag>, isExpanded))

MODEL(CloudPackage, (Num, id), (Num, days), (Real, underlinedPrice), (Real, price), (Real, pricePerDay),
      (Real, diffPrice), (Num, whetherRecommend), (Text, packageName), (Text, packageKey), (Num, packageStatus),
      (Num, payType), (Text, remark), (Real, seckillPrice), (Text, customTag), (Num, gameType), (Text, duration),
      (Num, priorityDisplay))
MODEL(CloudPackageList, (CloudPackage, currentPackage), (List<CloudPackage>, packageList))
MODEL(CloudPackageNotice, (Text, cloudSpacePackageNotice))
MODEL(ServiceEntry, (Text, icon), (Text, title), (Text, subTitle), (Text, description), (Local<Flag>, expanded))
MODEL(ServiceEntryList, (Text, noticeTitle), (List<ServiceEntry>, notice))
MODEL(PayConfig, (List<Num>, availableChannel))
MODEL(CloudPayResult, (Num, hasSpaceCount), (Num, orderId), (Text, orderNo), (Text, qrCode), (Num, timeoutMinutes),
      (Text, orderStr), (Text, h5Data), (Text, h5JumpUrl), (Flag, useJumpUrl))
MODEL(CloudOrder, (Num, orderStatus), (Text, orderNo), (Text, packageName), (Text, oldPackageName), (Text, duration),
      (Num, relatedSpaceId), (Real, paymentAmount), (Num, purchaseDays), (Num, purchaseAmount), (Num, orderSourceType),
      (Num, gameType))

MODEL(CloudRoleAttributes, (Num, bagWeight), (Num, brawn), (Num, equipWeight), (Num, exp), (Num, hp), (Text, jobName),
      (Num, level), (Num, mp), (Num, reinLevel))
MODEL(CloudCurrencyAttributes, (Num, bindGold), (Num, bindIngot), (Num, ingot), (Num, gold), (Num, integral),
      (Num, warehouseGold))
MODEL(CloudPlayerEvent, (Text, eventDesc), (Num, eventId), (Num, eventType), (Num, priority), (Text, eventName),
      (Num, primaryKey), (Text, time), (TextLists, eventVar), (Local<Num>, colorIndex))
MODEL(CloudPlayerData, (CloudCurrencyAttributes, currencyAttr), (List<CloudPlayerEvent>, eventList),
      (Num, gameServerId), (Num, playerId), (Num, x), (Num, y), (Text, playerName), (Text, map),
      (CloudRoleAttributes, roleAttr))
MODEL(WechatAlertStatus, (Num, bindStatus), (Num, subscribe))

namespace ep {

inline constexpr Endpoint<List<CloudGameType>> gameTypeInfo{.path = "/qvxApp/package/gameTypeInfo", .service = Cloud};
inline constexpr Endpoint<List<CloudDevice>> queryBriefList{
    .path = "/qvxApp/space/queryBriefList", .service = Cloud, .body = "gameTypeList spaceStatus?"};
inline constexpr Endpoint<List<CloudDevice>> queryList{
    .path = "/qvxApp/space/queryList", .service = Cloud, .body = "pageNum=1 pageSize=5 gameTypeList", .fail = Rethrow};
inline constexpr Endpoint<List<CloudDevice>> queryHistoryList{.path = "/qvxApp/space/queryHistoryList",
                                                              .service = Cloud,
                                                              .body = "pageNum pageSize=20 spaceInfoId",
                                                              .fail = Rethrow};
inline constexpr Endpoint<List<CloudDevice>> myExpiredList{
    .path = "/qvxApp/space/myExpiredList", .verb = Get, .service = Cloud, .fail = Rethrow};
// Devices that gained nothing for five minutes.
inline constexpr Endpoint<List<CloudDevice>> queryNoChange{
    .path = "/qvxApp/space/playerReport/queryNoChange?interval=5", .verb = Get, .service = Cloud};
inline constexpr Endpoint<CloudDevice> getByGameServer{
    .path = "/qvxApp/space/getByGameServer", .service = Cloud, .body = "gameServerId", .check = false};
inline constexpr Endpoint<CloudDevice> getById{
    .path = "/qvxApp/space/getById?spaceInfoId={id}", .verb = Get, .service = Cloud, .fail = Rethrow};
inline constexpr Endpoint<CloudDevice> stopSpace{
    .path = "/qvxApp/space/stop?spaceInfoId={id}", .verb = Get, .service = Cloud, .fail = Rethrow};
inline constexpr Endpoint<CloudDevice> updateSpace{
    .path = "/qvxApp/space/update", .service = Cloud, .body = "spaceInfoId spaceName", .fail = Rethrow};
inline constexpr Endpoint<Anything> mergeSpaces{.path = "/qvxApp/space/merge",
                                                .service = Cloud,
                                                .body = "snapshotTime targetSpaceInfoId sourceSpaceInfoIds",
                                                .fail = Rethrow};
inline constexpr Endpoint<Flag> havePurchasedSpace{.path = "/qvxApp/space/havePurchasedSpace", .service = Cloud};
inline constexpr Endpoint<Flag> newUserReceive{
    .path = "/qvxApp/space/newUserReceive", .service = Cloud, .fail = Rethrow};

inline constexpr Endpoint<List<CloudPackage>> packageInfos{
    .path = "/qvxApp/package/infos", .service = Cloud, .body = "payType=1 packageType gameTypeList", .fail = Rethrow};
inline constexpr Endpoint<CloudPackageList> upgradeInfos{
    .path = "/qvxApp/package/upgrade/infos", .service = Cloud, .body = "spaceInfoId", .fail = Rethrow};
inline constexpr Endpoint<CloudPackageNotice> packageConfInfo{
    .path = "/qvxApp/space/package/conf/info", .service = Cloud, .fail = Rethrow};
inline constexpr Endpoint<PayConfig> payConfig{
    .path = "/qvxApp/pay/config", .service = Cloud, .fail = Rethrow, .check = false};
inline constexpr Endpoint<Anything> orderPayBefore{
    .path = "/qvxApp/space/order/payBefore", .service = Cloud, .body = "*", .fail = Rethrow};
inline constexpr Endpoint<CloudPayResult> orderPay{
    .path = "/qvxApp/space/order/pay", .service = Cloud, .body = "*", .fail = Rethrow};
inline constexpr Endpoint<CloudPayResult> orderRepay{
    .path = "/qvxApp/space/order/repay", .service = Cloud, .body = "*", .fail = Rethrow};
inline constexpr Endpoint<CloudOrder> orderStatus{
    .path = "/qvxApp/space/order/status", .service = Cloud, .body = "orderId", .fail = Rethrow, .needed = true};

inline constexpr Endpoint<CloudBattleReport> playerData{.path = "/qvxApp/space/playerReport/playerData",
                                                        .service = Cloud,
                                                        .body = "onHookStartTime traceId spaceResourceId",
                                                        .fail = Rethrow};
inline constexpr Endpoint<CloudPlayerData> playerReports{.path = "/qvxApp/space/playerReport/V2/list",
                                                         .service = Cloud,
                                                         .body =
                                                             "interval gameServerId spaceInfoId isInitQy lastReportKey",
                                                         .fail = Rethrow};
inline constexpr Endpoint<Anything> checkSwitch{.path = "/qvxApp/space/playerReport/checkSwitch",
                                                .service = Cloud,
                                                .body = "spaceInfoId reportCheckSwitch=false",
                                                .fail = Rethrow};
inline constexpr Endpoint<WechatAlertStatus> getWxStatus{.path = "/qvx/app/wx/getWxStatus", .fail = Rethrow};

} // namespace ep
} // namespace portal
