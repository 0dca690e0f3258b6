// What a failed call tells the user.
#pragma once

#include "portal/api/http.h"

namespace portal {

// None when the session has ended: the user is told of that once, elsewhere.
std::optional<QString> describeApiError(const std::exception& error);

} // namespace portal
