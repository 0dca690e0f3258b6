/*
 * Declares the table of service pages for the router.
 */
#pragma once

#include "portal/app/core/router.h"

namespace portal {

std::span<const Route> serviceRoutes();

} // namespace portal
