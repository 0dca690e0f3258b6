// What the launcher and the resource update share with the game. Main thread only.
#pragma once

#include "common/file.h"
#include "game/base/singleton.h"

#include <string>
#include <vector>

class LauncherSharedData : public Singleton<LauncherSharedData> {
public:
    int serverId = 0;
    std::string serverName;
    std::string gameId;
    std::string resourceType;
    std::vector<std::string> updateInfoUrls;
    std::string oemUrl;
    std::string groupDir;
    bool needCompleteRepair = false;
    std::string appId;
    std::string wxAppId;
    std::string userResourceId;

    // Whether the user has resources of his own to fetch. Their id is the name of their folder.
    bool HasUserResource() const { return userResourceId != "0" && common::StaysInFolder(userResourceId); }
};
