// One number that floats over who was hit, healed or missed.
#pragma once

#include "game/overhead/hurt_type.h"
#include "game/overhead/scene_items.h"

#include <cstdint>

class HurtInfo : public engine::Recycled {
public:
    HurtType m_HurtType = other_small_num;
    int64_t m_HurtNumber = -1;
    int m_HurtXOffset = 0, m_HurtYOffset = 0; // from the head, y down
    int m_HurtPosX = 0, m_HurtPosY = 0;       // how far it has drifted, y up
    uint32_t m_HurtStartTime = 0;             // game clock
    bool m_IsStarted = false;                 // it has been shown, and has its start time
    float m_HurtScale = 1;
    float m_Alpha = 1;
    int m_CurLength = 0;     // of the number, in units
    int m_CurDirection = -1; // it drifts there, as on the map; others rise
    uint32_t m_LifeTime = 0; // milliseconds

    // Out, larger, a while at rest, and away.
    void Updata(uint32_t now);
    void SetText(bool isAdd);

    SceneImageText m_Sprite;
};
