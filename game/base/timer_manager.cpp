#include "game/base/timer_manager.h"

#include "engine/core/clock.h"

TimerManager::TimerManager() : m_from(engine::Clock::Milliseconds()) {}

void TimerManager::RDSetTickCount()
{
    g_curTime = uint32_t(engine::Clock::Milliseconds() - m_from);
}
