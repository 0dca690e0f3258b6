// The states before the game has any of its own. On the phone there is one, which sets framework, managers and scripts
// up behind the loading screen.
#pragma once

#include "game/base/singleton.h"
#include "game/framework/fsm_system.h"
#include "game/framework/global_fsm.h"

#include <functional>
#include <string>

enum class LauncherState : int {
    None = -1,
    SetupState = 0,
    SetupGameState = 1,
    OEMServerListState = 2,
    ServerSelectState = 3,
    DownloadState = 4,
    AndroidSetupGameState = 100,
    WindowsSetupGameState = 101,
    IOSSetupGameState = 102,
    ResLoginState = 200,
    ResViewSetupGameState = 201,
    OfflineModeLoginState = 300,
    OfflineModeSetupGameState = 301
};
enum class LauncherAction : int {
    None = -1,
    Setup = 0,
    SetupGame = 1,
    OEMServerList = 2,
    ServerSelect = 3,
    Download = 4,
    AndroidSetupGame = 100,
    WindowsSetupGame = 101,
    IOSSetupGame = 102,
    ResLogin = 200,
    ResViewSetupGame = 201,
    OfflineModeLogin = 300,
    OfflineModeSetupGame = 301
};

class LauncherFSM : public Singleton<LauncherFSM>, public Veltor3DFramework::FSMSystem<LauncherState, LauncherAction> {
public:
    // The phone's is empty. `player --road launcher`, "viewer" and "offline" take others.
    static inline std::string road;
    // Where the game goes once its configuration is there.
    static GameState FirstState();

    // Enters the first state.
    void Initialization();

    static inline bool IsDebugMode = false;
    // Called when all is set up; the application sets it.
    std::function<void()> StartUpGame;
};
