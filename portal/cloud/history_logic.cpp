#include "portal/cloud/history_logic.h"

#include "portal/app/core/app_context.h"
#include "portal/app/views/permissions.h"
#include "portal/cloud/cloud_text.h"
#include "portal/cloud/hang_logic.h"
#include "portal/login/album.h"

namespace portal {
namespace {

enum ReportState { TooOld = 0, HasReport = 1 };

QString placesOf(const CloudBattleReport& report)
{
    const List<Text> places = report.locationList.value_or(List<Text>());
    return QStringList(places.begin(), places.end()).join("、");
}

QString counted(const char* before, std::optional<Num> count, const char* after)
{
    return before + QString::number(count.value_or(0)) + after;
}

void fill(HangRecord& row, const CloudBattleReport& report)
{
    row.loaded = true;
    row.places = placesOf(report);
    row.items = counted("", report.itemCount, "件");
    row.gold = counted("", report.addGoldCount, "");
    row.kills = counted("", report.killMonsterCount, "只");
    row.levels = counted("+", report.levelUpNum, "级");
}

HangRecord rowOf(const CloudDevice& run)
{
    HangRecord row;
    row.icon = cloudGameIcon(run.gameType, run.iconUrl.value_or(""));
    row.title = run.gameName.value_or("") + "｜" + run.gameServerName.value_or("");
    row.time = "挂机时间：" + recordTimeText(run.onHookStartTime.value_or("")) + " 至 " +
               recordTimeText(run.onHookEndTime.value_or(""));
    row.report = run.rptStatsStatus.value_or(-1);
    if (run.battleReport)
        fill(row, *run.battleReport);
    row.run = run;
    return row;
}

} // namespace

HangHistoryLogic::HangHistoryLogic(const Arguments& arguments)
    : m_id(arguments.required<Num>("id")), m_title(arguments.value<QString>("title", "历史记录")),
      m_unfolds(arguments.find<QString>("title").has_value())
{
}

Task<List<HangRecord>> HangHistoryLogic::loadPage(int page)
{
    const auto reply = co_await api(ep::queryHistoryList, page, m_id);
    List<HangRecord> rows;
    for (const CloudDevice& run : reply.entity)
        rows.push_back(rowOf(run));
    co_return rows;
}

void HangHistoryLogic::choose(int row)
{
    const CloudDevice& run = rows()[row].run;
    if (run.rptStatsStatus != Num(HasReport)) {
        showToast(run.rptStatsStatus == Num(TooOld) ? "老数据不支持查看详情哦~" : "本次云挂机未产生收益哦~");
        return;
    }
    if (!m_unfolds) {
        open("/cloud_game_battle_report_screen", {{"id", run.spaceResourceId.value_or(0)},
                                                  {"traceId", run.traceId.value_or("")},
                                                  {"onHookStartTime", run.onHookStartTime.value_or("")}});
        return;
    }
    const bool isLoaded = rows()[row].loaded.value_or(false);
    rows().change(row, [](HangRecord& shown) { shown.expanded = !shown.expanded.value_or(false); });
    if (!isLoaded)
        spawn([this, row] { return loadReport(row); });
}

Task<> HangHistoryLogic::loadReport(int row)
{
    const CloudDevice run = rows()[row].run;
    try {
        const auto reply = co_await api(ep::playerData, run.onHookStartTime, run.traceId, run.spaceResourceId);
        if (reply.entity && row < rows().count() && rows()[row].run.traceId == run.traceId) // not refreshed meanwhile
            rows().change(row, [&](HangRecord& shown) { fill(shown, *reply.entity); });
    } catch (const std::exception& error) {
        tellFault(error);
    }
}

Task<List<ExpiredDevice>> ExpiredDevicesLogic::loadPage(int)
{
    const auto reply = co_await api(ep::myExpiredList);
    List<ExpiredDevice> rows;
    for (const CloudDevice& device : reply.entity) {
        ExpiredDevice& row = rows.emplace_back();
        row.id = device.spaceInfoId;
        row.name = device.spaceName;
        row.time = "有效时段：" + recordTimeText(device.startTime.value_or("")) + " 至 " +
                   recordTimeText(device.expireTime.value_or(""));
    }
    co_return rows;
}

void ExpiredDevicesLogic::choose(int row)
{
    const ExpiredDevice& device = rows()[row];
    open("/cloud_games_expired_device_details_screen",
         {{"id", device.id.value_or(0)}, {"title", device.name.value_or("")}});
}

BattleReportLogic::BattleReportLogic(const Arguments& arguments)
    : m_id(arguments.required<Num>("id")), m_trace(arguments.required<QString>("traceId")),
      m_start(arguments.required<QString>("onHookStartTime"))
{
}

void BattleReportLogic::onReady()
{
    load();
    spawn([this] { return askPermission(); });
}

void BattleReportLogic::load()
{
    setStatus(Loading);
    spawnOnce("load", [this] { return fetch(); });
}

Task<> BattleReportLogic::fetch()
{
    CloudBattleReport report;
    try {
        const auto reply = co_await api(ep::playerData, m_start, m_trace, m_id);
        report = reply.entity.value_or(CloudBattleReport());
    } catch (const std::exception& error) {
        tellFault(error);
        setStatus(Error);
        co_return;
    }
    m_played = "挂机时长：" + playedText(report.onHookSeconds.value_or(0));
    m_lines = {placesOf(report), counted("", report.killMonsterCount, "只"), counted("+", report.levelUpNum, "级"),
               counted("", report.addGoldCount, ""), counted("", report.itemCount, "件")};
    setStatus(Success);
    emit changed();
}

Task<> BattleReportLogic::askPermission()
{
    const QString album = "storage";
    const bool isGranted = co_await ensurePermission(album);
    closeIfPermissionRefused(*this, isGranted);
}

void BattleReportLogic::share()
{
    reportCloudClick(26, "cloud_battle_share");
    m_sharing = true;
    emit changed();
}

void BattleReportLogic::endSharing()
{
    reportCloudClick(28, "cloud_battle_share");
    m_sharing = false;
    emit changed();
}

void BattleReportLogic::save(QQuickItem* card)
{
    reportCloudClick(27, "cloud_battle_share");
    spawnOnce("save", [card = QPointer(card)] { return saveCard(card); });
    m_sharing = false;
    emit changed();
}

} // namespace portal
