// The log-in of the tools for those who make the game: an account, a password and the text of a picture.
#pragma once

#include "game/states/launcher_fsm.h"

#include <memory>
#include <string>

enum class ToolLogin { Viewer, Offline };
std::unique_ptr<Veltor3DFramework::FSMState<LauncherState, LauncherAction>> MakeToolLogin(ToolLogin tool);

// What the login sends, in the service's order.
std::string ToolLoginRequest(const std::string& userName, const std::string& password, const std::string& captcha,
                             const std::string& captchaKey, bool isMainAccount);
