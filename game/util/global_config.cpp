#include "game/util/global_config.h"

#include "engine/core/clock.h"

uint32_t GlobalConfig::ServerTime()
{
    return m_ServerTime + uint32_t(engine::Clock::Now() - m_ServerStartTime);
}

void GlobalConfig::SetServerTime(uint32_t seconds)
{
    m_ServerTime = seconds;
    m_ServerStartTime = engine::Clock::Now();
}
