#pragma once

#include "portal/app/core/task.h"

namespace portal {

enum class NetworkKind { MOBILE, WIFI, NO_NET };

// How the phone is connected. A network that nobody knows more about counts as Wi-Fi.
Task<NetworkKind> checkNetworkKind();

} // namespace portal
