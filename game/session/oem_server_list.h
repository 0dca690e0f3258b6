// What a partner's edition of the game offers: its settings, its groups of servers and their addresses. The launcher
// downloads the document, lets the player choose and writes the choice into "ServerList.xml". Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

enum class ServerState { ServerStateNormal, ServerStateHot, ServerStateStop };

struct Server {
    int serverId = 0;
    std::string serverName;
    int areaId = 0;
    int ipId = 0; // of its addresses
    std::string groupId, resType, userResourceId;
    std::string testClient; // the client's version that it is meant for
    std::string testServer;
    bool isRecommend = false, isNew = false;
    ServerState serverState = ServerState::ServerStateNormal;
    int jumpIp = 0, jumpAreaId = 0; // where its players may jump to
    std::string jumpName;
};

struct ServerGroup {
    int groupId = 0;
    int sortId = 0; // 9 comes first, 0 last, the others by chance between them
    std::string groupName, appId;
    std::vector<Server> servers, testServers;
};

class OEMServerList : public Singleton<OEMServerList> {
public:
    std::map<std::string, std::string, std::less<>> configMap;
    std::vector<ServerGroup> serverGroupArray;                              // as they are shown
    std::map<std::string, std::vector<std::string>, std::less<>> serverIps; // "address:port" by id
    int ver = 0;
    std::string iosUrl;
    bool showTest = false; // the test servers instead of the others

    // Plain or enciphered. False, with a log line, for a document that can't be used; everything stays as it was.
    bool loadFromXml(std::string_view bytes);

    const Server* findServerById(int serverId) const;
    const std::vector<Server>& serversOf(const ServerGroup& group) const
    {
        return showTest ? group.testServers : group.servers;
    }
    // Empty when it isn't there.
    std::string config(std::string_view key) const;

    // The device as the download address wants to know it: enciphered texts of two headers.
    static std::map<std::string, std::string> RequestHeaders();
};
