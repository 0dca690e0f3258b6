// The message that the user's session has ended.
#pragma once

#include <QFuture>

namespace portal {

// Under way while he reads it: over when it has led him to the login page.
inline QFuture<bool> sessionNotice;

} // namespace portal
