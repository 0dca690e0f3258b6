// What time it is.
#pragma once

#include "game/base/timer_manager.h"

#include "engine/core/clock.h"

// Of the game's clock, in milliseconds: the same all through a frame. It wraps, so compare spans.
inline uint32_t Now()
{
    return TimerManager::Instance().g_curTime;
}

// Seconds since 1970, as servers count them.
inline int64_t UnixTime()
{
    return engine::Clock::UtcMilliseconds() / 1000;
}
