// The device's screen: which way up, and whether it may turn itself off.
#pragma once

namespace portal {

void setLandscape();
void setPortrait();

void setKeepScreenOn(bool on);
inline void acquireKeepScreenOn()
{
    setKeepScreenOn(true);
}
inline void releaseKeepScreenOn()
{
    setKeepScreenOn(false);
}

// For the screen of a starting game: wide, and never dark.
void enterLandscapeLoading();

} // namespace portal
