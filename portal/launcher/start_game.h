// Every button that starts a game ends here. The checks come one after the other; the first that fails tells the user
// why.
#pragma once

#include "portal/launcher/server_lookup.h"

namespace portal {

struct StartRequest {
    std::optional<Num> serverId;
    ServerPtr serverRecord; // one at hand; its id counts before `serverId`
    QString serverName;     // "": the server's own
    std::optional<Num> groupId;
    QString groupName, agentName;
    QString oemUrl;           // addresses of the group's server list, with ";" between them
    ServerListPtr serverList; // when it is known already
    bool available = true;    // false while it is under maintenance
    bool qvxSign = true;      // the server takes part in the publisher's own programme
    bool addToPlayed = true;
    std::optional<Num> location, subLocation; // where the tap was made, for the statistics

    bool checkCloudConflict = true; // look for a device of the user's that plays there
    Num cloudDeviceId = -1;         // start on this device
    bool stopCloud = false;         // the device stops, this phone goes on

    std::function<void(bool)> onResult = {}; // whether the way to the download page is free
    std::function<void(const FoundServer&)> onBeforeDownload = {};
    std::function<void(const FoundServer&)> onStarted = {};
    std::function<bool()> onServerMissing = {}; // true: no need to tell the user
};

// For buttons. A second tap within two seconds does nothing.
void startGame(const StartRequest& request);
// The same for callers that wait: it ends when the download page has closed.
Task<> checkAndStartGame(StartRequest request);

// Who knows the user's cloud devices fills this in: asks what shall become of the one that plays on the server. The
// step runs when the game goes on here.
extern std::function<Task<>(std::function<void()> stopAndPlay)> showCloudConflict;

} // namespace portal
