// What QML gets from C++: the singletons `App` and `Skin`, and the types that are painted or enumerated there.
#pragma once

#include "portal/app/core/app_context.h"
#include "portal/app/theme/theme_util.h"

class QQmlEngine;

namespace portal {

void registerNative(QQmlEngine& engine, AppContext& app, ThemeUtil& theme);

} // namespace portal
