// The file that the operators publish for this build: the newest app, server list, game libraries.
#pragma once

#include "portal/app/core/task.h"

#include <QStringList>

namespace portal {

struct ClientVersionInfo {
    std::optional<int> ver; // none until loaded
    QStringList url;        // of the app's package, best first
    QString OEMServerList;
    QStringList SoVersion, VeltorSoVersion, JvqSoVersion;
    QString AppMainWebPage;
    bool ForceUpdateApp = false;
    int MasterPackageId = 0;

    QString firstUrl() const { return url.value(0); }

    // Tries the addresses in their order; the first file that can be read counts. False when there is none: the failed
    // addresses then stand in lastDownloadError().
    Task<bool> load(QStringList addresses);
    // Also keeps a copy on the disk.
    bool parse(const QString& xml, const QStringList& addresses);
};

ClientVersionInfo& clientVersion();

} // namespace portal
