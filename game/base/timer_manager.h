// The game's millisecond clock. It moves once a frame, so all that runs in one frame agrees on "now".
//
// It has 32 bits and wraps after 49.7 days: compare spans, `now - start >= span`, never sums.
#pragma once

#include "game/base/singleton.h"

#include <cstdint>

class TimerManager : public Singleton<TimerManager> {
public:
    uint32_t g_curTime = 0;
    uint32_t m_FrameCount = 0;
    static constexpr uint32_t MAXFRAME = 0xffffffff; // never reached: 0 follows the number before

    // Both are called by the interface's manager before anything else in its frame.
    void RDSetTickCount();
    void RDAddFrameCount() { m_FrameCount = m_FrameCount + 1 == MAXFRAME ? 0 : m_FrameCount + 1; }

    uint32_t RDGetTickCount() const { return g_curTime; }
    uint32_t RDGetFrameCount() const { return m_FrameCount; }

private:
    friend Singleton;
    TimerManager();
    uint64_t m_from;
};
