// Pictures of every page, to look at them.
#pragma once

#include "portal/app/main/shell.h"

namespace portal {

// Opens each route with its sample arguments, and saves it in light and dark as a PNG in `folder`.
Task<> capturePages(Shell& shell, QString folder);

} // namespace portal
