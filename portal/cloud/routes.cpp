#include "portal/cloud/routes.h"

#include "portal/cloud/device_detail_logic.h"
#include "portal/cloud/history_logic.h"
#include "portal/cloud/merge_logic.h"
#include "portal/cloud/purchase.h"
#include "portal/cloud/small_pages.h"

namespace portal {
namespace {

QVariantMap sampleDevice()
{
    return {{"id", 803}, {"serverId", 72}};
}

QVariantMap sampleExpired()
{
    return {{"id", 801}, {"title", "灯河一号"}};
}

QVariantMap sampleReport()
{
    return {{"id", 9001}, {"traceId", "trace"}, {"onHookStartTime", "2026-05-01 10:00:00"}};
}

} // namespace

std::span<const Route> cloudRoutes()
{
    static const Route rows[]{
        {"/cloud_hang_device_detail_page", "cloud/DeviceDetailPage.qml", Login::Yes, make<DeviceDetailLogic>,
         sampleDevice},
        {"/cloud_games_history_page", "cloud/HangHistoryPage.qml", Login::Yes, make<HangHistoryLogic>, sampleDevice},
        {"/cloud_games_expired_device_details_screen", "cloud/HangHistoryPage.qml", Login::Yes, make<HangHistoryLogic>,
         sampleExpired},
        {"/cloud_game_expired_device_screen", "cloud/ExpiredDevicesPage.qml", Login::Yes, make<ExpiredDevicesLogic>},
        {"/cloud_game_battle_report_screen", "cloud/BattleReportPage.qml", Login::Yes, make<BattleReportLogic>,
         sampleReport},
        {"/cloud_merge_device_page", "cloud/MergePage.qml", Login::Yes, make<MergeLogic>},
        {"/CloudGamesSupportVersionPage", "cloud/VersionsPage.qml", Login::No, make<CloudVersionsLogic>},
        {"/cloud_game_wechat_alert_page", "cloud/WechatAlertPage.qml", Login::Yes, make<WechatAlertLogic>},
        {"/cloud_game_newcomer_experience_screen", "cloud/NewcomerPage.qml", Login::Yes, make<NewcomerCardLogic>},
        {"/cloud_device_upgrade_rule_screen", "cloud/UpgradeRulePage.qml", Login::Yes, make<UpgradeRuleLogic>},
        {"/PlayGamesCourseScreen", "cloud/CoursePage.qml", Login::No, make<CourseLogic>},
        {"/cloud_device_purchase_screen", "cloud/PurchasePage.qml", Login::Yes, make<CloudPurchaseLogic>,
         [] { return QVariantMap{{"pageType", 0}}; }},
        {"/cloud_device_bulk_purchase_screen", "cloud/BulkPurchasePage.qml", Login::Yes, make<CloudBulkPurchaseLogic>},
        {"/cloud_device_upgrade_screen", "cloud/UpgradePage.qml", Login::Yes, make<CloudUpgradeLogic>,
         [] { return QVariantMap{{"deviceInfo", QVariantMap{{"spaceInfoId", 801}, {"spaceName", "灯河一号"}}}}; }},
        {"/cloudDeviceOrderStateScreen", "cloud/OrderStatePage.qml", Login::Yes, make<OrderStateLogic>,
         [] { return QVariantMap{{"orderId", 6000}, {"gameType", 2}}; }},
    };
    return rows;
}

} // namespace portal
