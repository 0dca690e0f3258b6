// The kinds of resources that a game has: its own, those of one server, and those that a server's operator made.
#pragma once

#include "portal/launcher/oem_server_list.h"
#include "portal/launcher/resource_stage.h"

namespace portal {

// A setting of the list that each of the two games may have for itself. "" when it is missing.
QString gameSetting(const OemServerList& list, const Server& server, const QString& key);

// Of the operator's own resources: the server's, or the list's when the server has none.
QString userResourceId(const OemServerList& list, const Server& server);

// "a/b;c" as {"a/", ...}: the folders of these addresses.
QStringList foldersOf(const QString& addresses);

// The kind of resources that a server has; unknown kinds are the common one.
QString resourceKind(const Server& server);
// The pack with a kind's map.
QString mapPack(const QString& kind);

StagePlan basePlan(const GamePaths& paths, const OemServerList& list, const Server& server);
StagePlan extraPlan(const GamePaths& paths, const OemServerList& list, const Server& server);
// None for servers without resources of their operator's.
std::optional<StagePlan> userPlan(const GamePaths& paths, const OemServerList& list, const Server& server);

// Throws a std::runtime_error that names the archive's fault.
void unpackArchive(const QString& archive, const QString& folder);

} // namespace portal
