#include "portal/games/agent_entry.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"

namespace portal {
namespace {

struct StartReport {
    int type, subType;
    const char* page; // none: the entry's
    bool hasAdvert;
};
// By PageSource.
constexpr StartReport startReports[]{
    {1, 2, "home", false}, {2, 6, "qwy", false},  {3, 1, "me", false},   {2, 8, "qwy", false},
    {4, 3, nullptr, true}, {4, 4, nullptr, true}, {4, 6, nullptr, true}, {4, 10, nullptr, false},
};

} // namespace

AgentEntry AgentEntry::read(const QVariantMap& arguments)
{
    AgentEntry entry;
    entry.agentId = arguments["agentId"].toLongLong();
    entry.groupId = arguments["groupId"].toLongLong();
    entry.groupName = arguments["groupName"].toString();
    entry.oemUrl = arguments["oemUrl"].toString();
    entry.serverId = arguments.value("serverId", -1).toLongLong();
    entry.source = PageSource(std::clamp(arguments["source"].toInt(), 0, int(PageSource::RANKING)));
    entry.is3D = arguments["is3D"].toBool();
    entry.pageName = arguments["pageName"].toString();
    entry.advertId = arguments["advertId"].toLongLong();
    entry.represent = arguments["represent"].toString();
    return entry;
}

QVariantMap AgentEntry::arguments() const
{
    return {{"agentId", agentId},   {"groupId", groupId},    {"groupName", groupName}, {"oemUrl", oemUrl},
            {"serverId", serverId}, {"source", int(source)}, {"is3D", is3D},           {"pageName", pageName},
            {"advertId", advertId}, {"represent", represent}};
}

void openAgent(const AgentEntry& entry)
{
    PushOptions options;
    options.arguments = entry.arguments();
    options.inTab = true;
    router().open("/server_detail_screen", options);
}

void startFromRankingEntry(const DigitalPicEntry& entry, Num boardType, const QString& boardTitle)
{
    ReportDetails details;
    details.represent = boardTitle;
    details.gameGroupId = entry.groupId.value_or(0);
    spawn(nullptr, [details] { return ReportService::sendReport(4, 9, "ranking", details); });
    constexpr Num startsGames = 1;
    if (boardType == startsGames) {
        StartRequest request;
        request.serverId = entry.serverId.value_or(0);
        request.groupId = entry.groupId.value_or(0);
        request.oemUrl = entry.oemUrl.value_or("");
        request.qvxSign = entry.qvxSign == Num(1);
        request.checkCloudConflict = false;
        startGame(request);
        return;
    }
    AgentEntry agent;
    agent.agentId = entry.agentId.value_or(0);
    agent.groupId = entry.groupId.value_or(0);
    agent.groupName = entry.groupName.value_or("");
    agent.oemUrl = entry.oemUrl.value_or("");
    agent.source = PageSource::RANKING;
    agent.pageName = "ranking";
    agent.represent = boardTitle;
    openAgent(agent);
}

void startFromList(const AgentEntry& entry, const ListStart& start)
{
    StartRequest request;
    request.agentName = request.groupName = entry.groupName;
    request.groupId = entry.groupId;
    request.oemUrl = entry.oemUrl;
    request.serverRecord = start.server;
    request.serverList = start.list;
    request.serverName = start.serverName;
    request.addToPlayed = start.addToPlayed;
    request.location = playedLocationCode(entry);
    request.subLocation = start.subLocation;
    request.onServerMissing = tellWhenItOpens(start.server->startTime);
    if (start.onBeforeDownload)
        request.onBeforeDownload = [step = start.onBeforeDownload](const FoundServer&) { step(); };
    startGame(request);
}

Num playedLocationCode(const AgentEntry& entry)
{
    switch (entry.source) {
    case PageSource::QWY:
    case PageSource::SEARCH:
    case PageSource::ADS_ITEM:
        return entry.pageName == "qwy" ? 1 : 2;
    case PageSource::FLAVOR:
        return 6;
    case PageSource::RANKING:
        return 2;
    default:
        return 0;
    }
}

ReportDetails detailsOf(const OemServerList& list, const Server& server)
{
    ReportDetails details;
    details.gameAgentId = list.agentId();
    details.gameGroupId = list.groupId();
    details.serverId = server.serverId.value_or(0);
    details.serverName = server.serverName;
    return details;
}

void reportServerStart(const AgentEntry& entry, const OemServerList& list, const Server& server)
{
    const StartReport& report = startReports[size_t(entry.source)];
    ReportDetails details = detailsOf(list, server);
    if (report.hasAdvert)
        details.advertId = entry.advertId;
    if (!report.page)
        details.represent = entry.represent;
    const QString page = report.page ? QString(report.page) : entry.pageName;
    spawn(nullptr, [=] { return ReportService::sendReport(report.type, report.subType, page, details); });
}

} // namespace portal
