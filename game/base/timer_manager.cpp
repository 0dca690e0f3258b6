#include "game/base/timer_manager.h"

#include "game/base/now.h"

#include <utility>

static uint32_t s_unseen = 0; // milliseconds

TimerManager::TimerManager() : m_from(engine::Clock::Milliseconds()) {}

void TimerManager::RDSetTickCount()
{
    constexpr uint32_t kLongest = 100;
    const uint32_t before = std::exchange(g_curTime, uint32_t(engine::Clock::Milliseconds() - m_from));
    if (const uint32_t span = g_curTime - before; span > kLongest)
        s_unseen += span - kLongest;
}

uint32_t SeenTime()
{
    return TimerManager::Instance().g_curTime - s_unseen;
}
