/*
 * Turns a version's servers into rows and starts the game on one of them. The page's start() and
 * other buttons meet in startVersionServer(), which fills a StartRequest and attaches a report to
 * it. That report runs as a task of its own just before the download.
 */
#include "portal/games/version_servers.h"

#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/launcher/start_game.h"

namespace portal {
namespace {

// The backend counts the order first.
Task<> reportStart(VersionDetailServer server, Num versionId)
{
    // An exception here ends the task, and the report below isn't sent.
    if (server.launchId)
        co_await api(ep::appHallPlayedOrder, server.launchId);
    ReportDetails details;
    details.represent = QString("{\"versionId\": %1}").arg(versionId);
    details.gameAgentId = server.mainAgentId.value_or(0);
    details.gameGroupId = server.gid.value_or(0);
    details.serverId = server.serverId.value_or(0);
    details.serverName = server.serverName.value_or("");
    details.advertId = server.advertId.value_or(0);
    if (server.sourceId)
        details.sourceId = QString::number(*server.sourceId);
    const QString page = "version_hall";
    co_await ReportService::sendReport(6, 3, page, details);
}

} // namespace

VersionServerRow rowOf(const VersionDetailServer& server)
{
    const QString text = server.showTime.value_or("");
    const QString date = text.section(' ', 0, 0);
    const QDateTime now = app().clock.now();
    // Both sides are texts of the form yyyy-MM-dd, so a plain comparison finds the day.
    const auto dayFrom = [&](int days) { return now.addDays(days).toString("yyyy-MM-dd"); };
    VersionServerRow row;
    row.name = server.serverName;
    row.time = text.section(' ', 1, 1);
    row.isToday = date == dayFrom(0);
    // Other days lose the year and its dash, the first five characters, which leaves "MM-dd".
    // Without a show time the day and the time are both empty.
    row.day = date == dayFrom(0) ? "今 天" : date == dayFrom(1) ? "明 天" : date == dayFrom(-1) ? "昨 天" : date.mid(5);
    return row;
}

void startVersionServer(const VersionDetailServer& server, VersionEntryKind kind, Num versionId)
{
    StartRequest request;
    request.agentName = server.mainAgentName.value_or("");
    request.groupId = server.gid;
    request.groupName = server.groupName.value_or("");
    // Callers must have set the flag beforehand; it isn't looked up here.
    request.available = !server.unavailable;
    request.oemUrl = server.oemurl.value_or("");
    request.serverId = server.serverId;
    request.location = int(kind);
    request.subLocation = 0;
    request.onServerMissing = tellWhenItOpens(server.showTime.value_or(""));
    // Captured by value, because the reference to the server may be gone by the time the start
    // gets here.
    request.onBeforeDownload = [server, versionId](const FoundServer&) { // the game doesn't wait for it
        spawn(nullptr, [server, versionId] { return reportStart(server, versionId); });
    };
    startGame(request);
}

VersionServersLogic::VersionServersLogic(const QString& versionName, const List<VersionDetailServer>& servers,
                                         int first, VersionEntryKind kind, Num versionId)
    : m_versionName(versionName), m_servers(servers), m_first(first), m_kind(kind), m_versionId(versionId)
{
    // One row for each server in the same order: start() uses the row's number as an index into
    // m_servers.
    std::vector<VersionServerRow> rows;
    for (const VersionDetailServer& server : servers)
        rows.push_back(rowOf(server));
    m_rows.show(std::move(rows));
}

QString VersionServersLogic::title() const
{
    return m_versionName.isEmpty() ? "最新开区" : m_versionName + " | 最新开区";
}

void VersionServersLogic::start(int row)
{
    startVersionServer(m_servers.at(size_t(row)), m_kind, m_versionId);
}

} // namespace portal
