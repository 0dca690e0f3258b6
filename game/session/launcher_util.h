// What the game needs when it is its own launcher: where the operators' files are, what they say, and the server list
// written for the server that the player chose. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <string>
#include <string_view>
#include <vector>

// "config.xml" of the resources.
class AgentConfig : public Singleton<AgentConfig> {
public:
    // Asked when the file names no address.
    static inline std::string fallbackUrl =
        "http://127.0.0.1:8090/serverlist-m/mobilegame/zoz/mkqv3d/ClientVersion.xml";

    std::vector<std::string> clientVerUrls; // of the client-version file; tried in their order

    void loadFromXml();
};

// The client-version file.
class AppInfo : public Singleton<AppInfo> {
public:
    int verNum = 0;
    std::string appUrl;
    std::vector<std::string> oemServerListUrls; // a single one stands there twice, so that it is tried twice
    bool debugMode = false;
    std::string soVersionUrl;

    // False, with a log line, for a file that can't be used.
    bool loadFromXml(std::string_view bytes);
};

class LauncherUtil {
public:
    // Writes the chosen server (LauncherSharedData) and the partner's settings into "Setting/ServerList.xml". False,
    // and the file stays as it is, when something is missing.
    static bool SaveServerList();
};
