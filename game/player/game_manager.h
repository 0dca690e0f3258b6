// The manager of the game as a whole: entering and leaving the world, quality that follows the frame rate, and players
// who are away.
#pragma once

#include "game/base/door.h"
#include "game/framework/managers.h"

#include "engine/core/world.h"

#include <cstdint>
#include <string>

class GameManager : public Manager {
public:
    bool IsEnterGame = false;
    bool IsEnterMap = false;

    void OnEnterGame();
    // Loads the map. When that fails, the user is told and goes back to the choice of servers.
    bool OnEnterMap(const std::string& logic, uint64_t mapcode);
    void OnExitGame();
    void OnLowMemory();

    // Seconds without a touch until the scripts take over; 0 is never.
    void SetAFKInterval(float seconds) { m_AFKInterval = seconds; }
    static inline Door<void()> LeaveStage{"the scene behind the choice of roles"};
    // Frees what nobody uses any more.
    void GC();

protected:
    bool OnInitialization() override;
    void OnUpdate() override;

private:
    void UpdateAutoGraphicOpt(double now);
    void UpdateAFK(double now);

    double m_LowFPSTimer = 0; // game time of the next step down; 0 while the rate is good
    float m_AFKInterval = 0;
    double m_AFKTimer = 0; // of the last touch
    bool m_AFKStart = false;
    double m_GCTimer = 0;
    engine::World::Hook m_LowMemory;
};
