// The launcher's states on roads that the phone never takes: `player --road launcher` chooses and fetches by itself
// what the portal does for a phone; "viewer" and "offline" are the tools of those who make the game.
#pragma once

#include "game/states/launcher_fsm.h"

#include <memory>
#include <string_view>

using LauncherStateBase = Veltor3DFramework::FSMState<LauncherState, LauncherAction>;

// Sets framework, managers and scripts up and starts the game. `setsEnvironment` where nobody did it before.
std::unique_ptr<LauncherStateBase> MakeSetupState(LauncherAction id, bool setsEnvironment);

// Adds the states of a road, the first one first. False for a name that there isn't.
bool AddRoad(LauncherFSM& launcher, std::string_view name);

// Log level, frame rate and the like of the process.
void InitLauncherEnvironment();
