// What the user agrees to before anything of other makers starts.
#pragma once

#include "portal/app/core/task.h"

namespace portal {

// Shows it once for each installation, when the host wants it. False when the user leaves instead.
Task<bool> showPrivacyConsentOnce();

} // namespace portal
