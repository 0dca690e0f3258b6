// What the phone's system says and allows.
#pragma once

#include "portal/app/core/task.h"

#include <QString>

namespace portal {

enum class NetworkKind { MOBILE, WIFI, NO_NET };
// A device that can't tell counts as being on wifi.
Task<NetworkKind> readNetworkKind();

// Permissions are called "phone", "storage", "microphone" and "camera".
Task<bool> permissionStatus(QString permission);
enum class PermissionAnswer { Denied, Granted, Refused }; // refused for good: the system won't ask again
Task<PermissionAnswer> requestPermission(QString permission);
Task<> openAppSettings();

} // namespace portal
