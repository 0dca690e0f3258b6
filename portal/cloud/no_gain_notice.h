// The notice over the pages that a cloud device gained nothing for five minutes. Its text starts the game here instead.
#pragma once

#include "portal/api/endpoints/cloud.h"

namespace portal {

// Takes the place of one that still shows.
void showNoGainNotice(const CloudDevice& device);

} // namespace portal
