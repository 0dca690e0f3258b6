// The list of a game group's servers, as its publisher puts it on the net: settings, groups with their tags, servers and
// the addresses that they are reached at.
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/task.h"

#include <QMap>
#include <QStringList>

namespace portal {

struct Server {
    QString serverName;
    Num id = 0;
    std::optional<Num> serverId; // the game server's own id, by which everybody names it
    std::optional<Num> ip;       // which address list
    std::optional<QString> groupId;
    std::optional<QString> res; // the kind of its resources
    std::optional<QString> clientVerNo;
    std::optional<Num> serverlabelid;
    QString startTime;
    QString userResourceId;
    Num jumpIp = 0;
    QString jumpName;
    Num jumpAreaId = 0;
    std::optional<QString> clientName;
    Num gameInfoId = 13;

    QString toString() const;
};
using ServerPtr = std::shared_ptr<Server>; // one record stands in several lists

struct ServerTag {
    QString name;
    std::vector<Num> labelIds;
    std::vector<ServerPtr> servers;
};

struct ServerGroup {
    QString id;
    int location = 1; // 9 stands first, 0 last
    QString name;
    std::optional<ServerTag> defaultTag;
    std::vector<ServerTag> tags;
    std::vector<ServerPtr> servers, testServers;
};

class OemServerList {
public:
    // Throws a Failure that tells what the XML lacks. Groups of one rank come in an order that changes from time to time.
    static std::shared_ptr<OemServerList> parse(const QString& xml);

    // Downloads a list from the first address that has a good one, and keeps it under `group`, from where later calls
    // take it. None when every address fails; the user has been told then.
    static Task<std::shared_ptr<OemServerList>> fetch(QStringList addresses, std::optional<Num> group = {},
                                                      bool force = false);

    Num groupId() const { return config.value("groupid").toLongLong(); }
    Num agentId() const { return config.value("agentid").toLongLong(); }

    // Among the servers that count now, or among all of them. Empty when there is none.
    ServerPtr findServer(Num serverId, bool both = false) const;

    QMap<QString, QString> config;
    QMap<QString, QString> veltorConfig, jvqConfig; // what the 2D and the 3D game have instead
    std::vector<std::shared_ptr<ServerGroup>> groups;
    std::vector<ServerPtr> servers, testServers;
    QMap<QString, QStringList> ips;
    bool useTestServers = false;
    QString folderName; // the second last part of its address
};

} // namespace portal
