// Measures the frames of a second, twice a second.
#pragma once

#include "game/base/singleton.h"

class FPS : public Singleton<FPS> {
public:
    static constexpr float updateInterval = 0.5f; // seconds
    bool isopen = false;                          // shown on the screen

    void UpdateFPS(); // once a frame
    float GetFPS() const { return m_fps; }

private:
    float m_fps = 0;
    float m_accum = 0;
    float m_timeLeft = 0;
    int m_frames = 0;
};
