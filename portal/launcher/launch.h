// The last step of a start: the game's own settings are written for the chosen server, and the host takes over with
// what the game asks it for later.
#pragma once

#include "portal/launcher/game_paths.h"
#include "portal/launcher/library.h"
#include "portal/launcher/oem_server_list.h"

namespace portal {

// What is known about a start once its checks are done.
struct GameStart {
    ServerListPtr list;
    ServerPtr server;
    GamePaths paths;
    QString serverName;
    Num cloudDeviceId = -1; // the device that the game was started from
    bool stopCloud = false; // the game is taken over from a device
    bool qvxSign = true;    // the server takes part in the publisher's own programme
};

struct LibraryChoice {
    HookType hookType = HookType::UseApkVersion;
    QString showVerName;
    QString path; // of the 2D game's library
};

// Throws a DownloadException when the game would start on another server; hands over nothing then. A host that refuses
// is told about in a toast.
void launchGame(const GameStart& start, const LibraryChoice& library, bool hasCloudDevice);

// What the host gets: a JSON object in a fixed order.
QString launchPayload(const GameStart& start, const LibraryChoice& library, bool hasCloudDevice);

// What the main screen finds when the user comes back.
struct GameReturn {
    bool gameLaunched = false;
    bool followPromptEnabled = true;
};
GameReturn& gameReturn();

// Offers to follow the game that was played last, in packages with several games.
Task<> showCollectGameTipDialog();

} // namespace portal
