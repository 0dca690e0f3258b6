// What QML gets from C++: the singletons `App` and `Skin`, the types that are painted or enumerated there, the
// pictures.
#pragma once

#include "portal/app/core/app_context.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/pictures.h"

class QQmlEngine;

namespace portal {

void registerNative(QQmlEngine& engine, AppContext& app, ThemeUtil& theme, const FetchPicture& fetch);

} // namespace portal
