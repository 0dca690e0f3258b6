// What the player's hero companion is to do: stand, follow, fight, or guard a place.
#pragma once

#include <cstdint>

class PlayerSelf;

enum CLIENT_HERO_STATE : int {
    CLIENT_DUMMY_STATE_IDLE,
    CLIENT_DUMMY_STATE_CONTROL,
    CLIENT_DUMMY_STATE_FOLLOW,
    CLIENT_DUMMY_STATE_FIGHT,
    CLIENT_DUMMY_STATE_PROTECT,
};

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
    int m_CurHeroState = CLIENT_DUMMY_STATE_IDLE;
    int m_HeroReqPosX = 0, m_HeroReqPosY = 0; // the place that he guards
};
