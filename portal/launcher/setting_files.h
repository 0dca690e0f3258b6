// The two files that tell the game where it plays. Both are the game's own; the launcher changes them for each start.
#pragma once

#include "portal/launcher/oem_server_list.h"

namespace portal {

// Writes the server's addresses and the publisher's pages into the game's server list. Throws a DownloadException.
void rewriteServerList(const OemServerList& list, Num serverId, const QString& file, const QString& wechatAppId);

// Writes what depends on the kind of the server's resources into the game's start settings; a file that is missing or
// damaged is made anew. Throws a DownloadException. The 3D game has no angle of view there.
void rewriteStartSettings(const QString& file, const QString& resourceKind, bool is3D);

} // namespace portal
