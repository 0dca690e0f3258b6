// From the number of a server to its record. Servers merge and move, and the published lists lag behind the backend, so
// several sources are asked, one after the other.
#pragma once

#include "portal/api/endpoints/servers.h"
#include "portal/launcher/oem_server_list.h"

namespace portal {

// The backend's words for a server's state; any other means that it is gone.
enum class ServerState { Normal = 0, NotStarted = 3, Merged = 4 };

struct FoundServer {
    ServerPtr server;
    ServerListPtr list; // where it was found
    std::optional<ServerStatusCheck> status;
};

// `list` may be empty: the group's list is then fetched from `addresses` (with ";" between them). When there is no such
// server, the user is told, unless `onMissing` answers that this isn't needed.
Task<std::optional<FoundServer>> findServerForStart(ServerListPtr list, Num serverId, QString addresses, Num groupId,
                                                    std::function<bool()> onMissing);

// Whether the server can be played on now; if not, the user has been told why.
Task<bool> checkServerStatusForStart(std::optional<ServerStatusCheck> status, Num serverId, bool isOutsideList);

// Tells that a server isn't open yet, and answers whether that is so.
Task<bool> showNotOpenYetDialog(QString openingTime);
// The same for a start that can't find its server: the dialog needs no waiting for.
std::function<bool()> tellWhenItOpens(QString openingTime);

// The server that this one was merged into, 0 for none. Nobody's answer counts as none.
Task<Num> getMergedServerId(Num serverId);

} // namespace portal
