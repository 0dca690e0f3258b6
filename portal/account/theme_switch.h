// Light or dark, from the settings and from the user's own page. A dark skin that this app can't show yet offers the
// app's update first.
#pragma once

#include "portal/app/core/task.h"

namespace portal {

// The sheet with both modes.
void showThemeModeSheet();
// The sheet, or first the download of the dark skin where none fits.
Task<> chooseTheme();
// The other mode at once, after the download that it may need.
Task<> toggleTheme();

// Tells of a newer version of the app, or that there is none.
void offerNewVersion();

} // namespace portal
