#include "game/framework/fps.h"

#include "engine/core/clock.h"

void FPS::UpdateFPS()
{
    const float frameTime = float(engine::Clock::FrameTime());
    if (frameTime <= 0)
        return;
    m_timeLeft -= frameTime;
    m_accum += 1 / frameTime;
    ++m_frames;
    if (m_timeLeft > 0)
        return;
    m_fps = m_accum / float(m_frames);
    m_frames = 0;
    m_accum = 0;
    m_timeLeft = updateInterval;
}
