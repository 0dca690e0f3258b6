// Which ways to log in, beside passwords and codes, the phone around this app has: its carrier's one-tap login, and the
// messenger.
#pragma once

#include "portal/app/core/task.h"

#include <QString>

namespace portal {

// By the numbers of the backend's setting.
enum class OneKeyProvider { None, Bitlib, Umeng };

struct LoginWays {
    OneKeyProvider oneKeyProvider = OneKeyProvider::None;
    bool wechatReady = false; // the host has set it up
};
LoginWays& loginWays();

// Steps of the start. The second takes the game group's app id at the messenger, "" for none.
Task<> selectOneKeyLoginProvider();
void initWechatForPackage(const QString& groupAppId);

// Sends the user to the messenger, whose answer comes as a call of the host. False when it doesn't open.
Task<bool> openWechatLogin();

} // namespace portal
