// Asks for what the system guards.
#pragma once

#include "portal/app/core/page_logic.h"

namespace portal {

// True when the permission is granted in the end. One that was refused for good leads to the system's settings.
Task<bool> ensurePermission(QString permission = "storage");

// For pages that can't do without the permission that was just asked for.
void closeIfPermissionRefused(PageLogic& page, bool granted);

} // namespace portal
