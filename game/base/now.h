// What time it is.
#pragma once

#include "game/base/timer_manager.h"

#include "engine/core/clock.h"

// Of the game's clock, in milliseconds: the same all through a frame. It wraps, so compare spans.
inline uint32_t Now()
{
    return TimerManager::Instance().g_curTime;
}

// The same clock as the player sees it. Of a long frame only a tenth of a second counts: he sees nothing new meanwhile,
// and what he taps is heard after it.
uint32_t SeenTime();

// Seconds since 1970, as servers count them.
inline int64_t UnixTime()
{
    return engine::Clock::UtcMilliseconds() / 1000;
}
