// What is seen of a gift of flowers: petals that fall over the whole screen, and a heart in its middle.
#pragma once

#include "game/skills/wnd_magic.h"

#include <string_view>

class FlowerWndMagic : public RDWndMagic {
public:
    using RDWndMagic::RDWndMagic;

    // They hold when the model comes.
    void SetMaxParticles(int most) { m_MaxParticles = most; }
    void SetEmissionRate(int rate) { m_EmissionRate = rate; } // in a second
    void SetDuration(float seconds) { m_Duration = seconds; }
    void SetStartLifeTime(float a, float b); // of a petal: somewhere between them

protected:
    void OnCreate() override;
    void OnModelPrepared() override;
    void OnEnd() override { CloseM(); }

private:
    int m_MaxParticles = 40, m_EmissionRate = 40;
    float m_Duration = 10, m_StartLifetimeMin = 3, m_StartLifetimeMax = 5;
};

class FlowerHeartWndMagic : public RDWndMagic {
public:
    using RDWndMagic::RDWndMagic;

    void SetDuration(float seconds);
    void SetSpeed(float speed) override; // the duration grows with it
    // 0 plays as the model wants; 1 for the duration, and stays on the last movement.
    void SetPlayCtrlType(int type);

protected:
    void OnCreate() override;
    void OnModelPrepared() override;
    void HighDrawM() override;
    void OnEnd() override { CloseM(); }

private:
    int m_PlayType = 0;
    float m_Duration = 10;
    bool m_UpdateDuration = false, m_ZeroSpeed = false;
};

// "rate#most#seconds#shortest#longest#heart#speed#type"; what is missing at the end keeps its default. False for an
// empty text. Throws std::invalid_argument for a part that is no number.
bool BeginFlower(uint32_t effect, std::string_view settings);
