// A page with every shared view, to look at them in light and dark.
#pragma once

#include "portal/app/core/router.h"

namespace portal {

std::span<const Route> galleryRoutes();

} // namespace portal
