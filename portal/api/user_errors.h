// What a failed call tells the user.
#pragma once

#include "portal/api/http.h"

namespace portal {

// The request went out and no answer came, in time or at all: the server may have done what it was asked.
bool isUnanswered(const std::exception_ptr& error);

// None when the session has ended, since the user is told of that once, elsewhere, and for what this side gave up
// itself. `otherwise` does for what says nothing.
std::optional<QString> describeApiError(const std::exception& error,
                                        const QString& otherwise = "加载失败，请检查网络是否正常~");

} // namespace portal
