// The launcher's own download: the game's resources, the server area's and the user's, before the game is set up.
#pragma once

#include "game/states/launcher_fsm.h"

#include <memory>
#include <string_view>

std::unique_ptr<Veltor3DFramework::FSMState<LauncherState, LauncherAction>> MakeDownloadState();

// "UpdateInfo.xml", which stands beside the game's own resources.
class UpdateInfo : public Singleton<UpdateInfo> {
public:
    std::string md5Str, patchDirUrl, fullResUrl, mainMD5Dir, apkFileData2MD5, apkFileData3MD5;
    bool updateResByMPK = false;

    // False, with a log line, for a text that is no XML; everything stays as it was.
    bool loadFromXmlData(std::string_view data);
};
