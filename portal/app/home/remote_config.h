// What the backend switches on and where it has its pages. Everything has a value before the first answer.
#pragma once

#include "portal/api/endpoints/app_config.h"
#include "portal/api/endpoints/cloud.h"

namespace portal {

class RemoteConfig {
public:
    RemoteConfig();
    ~RemoteConfig();

    // Fills everything below but what the next two load. What the backend doesn't say gets its default again.
    Task<> load();
    // Where the main screen shall begin.
    Task<> loadPlayPage();
    // The types of cloud devices; kept when the backend has none.
    Task<> loadCloudGameTypes();

    QString haoSoufuMap;
    Num versionScoreConfig = 0;
    bool showServerLabels = false;
    bool cloudServersEnabled = false;
    bool showGroupLabels = false;
    QString cloudPageDarkUrl;
    QString cloudPageLightUrl;
    QString cloudAutoLevelUrl;
    QString cloudTutorialUrl;
    QString rjBkH5Url;
    QString jvqBkH5Url;
    bool chooseServerEnabled = false;
    Num playPageType = 0;
    List<AgentLabelInfo> agentLabels;
    List<CloudGameType> cloudGameTypes;

private:
    void apply(const RemoteAppConfig& config);
};

RemoteConfig& remoteConfig();

} // namespace portal
