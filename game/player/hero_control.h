// What the player's hero companion is to do: stand, follow, fight, or guard a place.
#pragma once

#include "game/protocol/game_codes.h"

class PlayerSelf;

class HeroControl {
public:
    explicit HeroControl(PlayerSelf& self) : m_Self(self) {}

    int GetCurHeroState() const { return m_CurHeroState; }
    void ChangeHeroState(); // the next one
    void GuardPlace();      // where the pointer is, or no longer
    void SetCurHeroState(int state);
    void OnChangeHeroState(int state); // the server agrees

private:
    PlayerSelf& m_Self;
    int m_CurHeroState = protocol::CLIENT_DUMMY_STATE_IDLE;
    int m_HeroReqPosX = 0, m_HeroReqPosY = 0; // the place that he guards
};
