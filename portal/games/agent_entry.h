// The page of an agent, a zone of the game with servers of its own, and starts on those servers: pages all over the app
// lead there.
#pragma once

#include "portal/api/endpoints/hall.h"
#include "portal/api/reports.h"
#include "portal/launcher/start_game.h"

#include <QVariantMap>

namespace portal {

// Where the user came from.
enum class PageSource { PROFILE, QWY, FLAVOR, SEARCH, ADS_ITEM, ADS_DETAIL, ADS_INVALID, RANKING };

struct AgentEntry {
    Num agentId = 0;
    Num groupId = 0;
    QString groupName;
    QString oemUrl;    // addresses of the group's server list, with ";" between them
    Num serverId = -1; // that the page begins with; -1 for none
    PageSource source = PageSource::PROFILE;
    bool is3D = false;
    QString pageName; // these three for the reports
    Num advertId = 0;
    QString represent;

    static AgentEntry read(const QVariantMap& arguments);
    QVariantMap arguments() const;
};

// Opens the agent's page.
void openAgent(const AgentEntry& entry);
// An entry of the brand's ranking list. Boards of the type 1 start the game.
void startFromRankingEntry(const DigitalPicEntry& entry, Num boardType, const QString& boardTitle);

// The game on one server of a list that is already loaded.
struct ListStart {
    ServerListPtr list;
    ServerPtr server;
    QString serverName;
    bool addToPlayed = true;
    Num subLocation = 1;
    std::function<void()> onBeforeDownload = {};
};
void startFromList(const AgentEntry& entry, const ListStart& start);
// As the played record names the place of a start.
Num playedLocationCode(const AgentEntry& entry);

// The user's step on a server. The page's name and what brought him there count where he came by an advert.
void reportServerStart(const AgentEntry& entry, const OemServerList& list, const Server& server);
ReportDetails detailsOf(const OemServerList& list, const Server& server);

} // namespace portal
