// The app's own update: downloads the package and hands it to the host, which checks its signature and installs it. The
// download goes on when its dialog is closed.
#pragma once

#include "portal/api/http.h"
#include "portal/app/core/page_logic.h"

namespace portal {

enum class DownloadAppState { NotStart, Downloading, Finish };

class AppUpgradeService : public QObject {
    Q_OBJECT
public:
    DownloadAppState state() const { return m_state; }
    double progress() const { return m_progress; } // 0 to 1
    QString releaseNotes;                          // of a newer version; "" while none is known

    // Asks for what it needs, downloads and installs. Ends with the attempt, its questions included. All of it counts
    // as downloading, and can be called off.
    Task<> startUpgrade(QString address, bool forced);
    // Stops what is under way and hides optional updates for a week.
    void cancelUpgrade();

signals:
    void changed();

private:
    Task<> downloadWithRetry(QString address, bool forced, CancelToken cancel);
    Task<bool> downloadAndInstall(QString address, CancelToken cancel);
    Task<bool> install(QString path);
    void set(DownloadAppState state, double progress);

    DownloadAppState m_state = DownloadAppState::NotStart;
    double m_progress = 0;
    CancelToken m_cancel; // of the last attempt
};
AppUpgradeService& appUpgradeService();

// False when the user has put off an update less than seven days ago.
bool isUpdatePromptDue();

// The newer version that the start found.
Task<bool> showNewVersionDialog();
// Offers the package at `address`. False when it goes on downloading without the dialog.
Task<bool> showAppUpdateDialog(QString title, QString message, QString address, bool forced);

} // namespace portal
