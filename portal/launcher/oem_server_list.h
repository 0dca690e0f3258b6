// The servers of one game group, from the file that its operators publish: groups with tags, servers, addresses.
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/task.h"

#include <QVariantMap>

#include <map>
#include <memory>

namespace pugi {
class xml_node;
}

namespace portal {

// Lists, groups and tags share the same records.
struct Server {
    Num id = 0;
    QString serverName;
    std::optional<Num> serverId; // none when the file has no number there
    std::optional<Num> ip;       // of an address list
    std::optional<Num> serverlabelid;
    Text groupId, res, clientVerNo, clientName;
    QString startTime;
    QString userResourceId = "0";
    Num jumpIp = 0, jumpAreaId = 0; // of the server that this one was merged into
    QString jumpName;
    Num gameInfoId = 13;
    QVariantMap extras;

    QString toString() const;
};
using ServerPtr = std::shared_ptr<Server>;

struct ServerTag {
    QString name;
    std::optional<List<Num>> labelIds;
    std::vector<ServerPtr> servers;
};

struct ServerGroup {
    QString id;
    Num location = 1;
    QString name;
    std::shared_ptr<ServerTag> defaultTag;
    std::optional<std::vector<std::shared_ptr<ServerTag>>> tags;
    std::vector<ServerPtr> servers, testServers;
};

struct OemServerList {
    QMap<QString, QString> config, veltorConfig, jvqConfig;
    std::vector<std::shared_ptr<ServerGroup>> groups; // as they are shown
    std::map<QString, std::shared_ptr<ServerGroup>> groupsById;
    std::vector<ServerPtr> servers, testServers;
    std::map<QString, QStringList> ips;
    bool useTestServers = false;
    QString folderName; // of the address that it came from

    Num groupId() const { return config.value("groupid").toLongLong(); }
    Num agentId() const { return config.value("agentid").toLongLong(); }

    // By the id that everybody names it by: among the servers that count now, or among all of them. None when there is
    // no such server.
    ServerPtr findServer(Num serverId, bool both = false) const;

    // Reads the file's text. Throws a Failure that says what is wrong with it.
    static std::shared_ptr<OemServerList> parse(const QString& xml);
    // For a list that takes the place of `shown`: known groups keep their order, and the test servers their switch.
    void keepOrderOf(const OemServerList& shown);

private:
    void readConfig(const pugi::xml_node& root);
    void readGroups(const pugi::xml_node& root);
    void readServers(const pugi::xml_node& root, bool test);
    void readIps(const pugi::xml_node& root);
    void sortGroups();
};
using ServerListPtr = std::shared_ptr<OemServerList>;

struct ServerListOptions {
    std::optional<Num> key = {};                           // the group that it is cached under
    bool force = false;                                    // asks again
    std::function<bool()> isAwaited = [] { return true; }; // else a failure is told to nobody
};

// The lists of this run.
class ServerLists {
public:
    ServerListPtr active; // of the app's own group; none before it is loaded

    // Requests and reports name the active list's group from now on.
    void activate(const ServerListPtr& list);
    ServerListPtr cached(Num groupId) const;

    // Takes the first address that gives a good list. None when no address does: the user has been told, and
    // lastDownloadError() has the rest.
    Task<ServerListPtr> fetch(QStringList addresses, ServerListOptions options);
    Task<ServerListPtr> fetch(QStringList addresses) { return fetch(addresses, ServerListOptions()); }

private:
    std::map<Num, ServerListPtr> m_cache;
};
ServerLists& serverLists();

// What a device tells the publishers of lists about itself, before it is enciphered.
QString deviceFlagText();

} // namespace portal
