// Skills that wait for a tap, and the one with which a mage or a warlock opens a fight and goes on.
#pragma once

#include "game/player/player_controls.h"

#include <cstdint>
#include <optional>

class PlayerSelf;
class Role;

class FirstSkills {
public:
    explicit FirstSkills(PlayerSelf& self) : m_Self(self) {}

    // A skill at a place waits for the tap that names the place; asked for once more it doesn't. False when it waits.
    bool CheckPreparesSkill(uint16_t skill);
    static int& PreparedSkill() { return PlayerControls::m_PrepareSkillID; } // -1 is none
    static bool IsPrepared() { return PreparedSkill() > 0; }

    void SetSkillFirstID(int job, uint16_t skill);
    bool IsMageTaoFirstSkill(uint16_t skill) const { return skill && skill == Own(); }
    bool CheckFirstUseSkill(Role* tapped); // true when it was cast
    bool CheckMageTaoUseFirstSkill();      // once a frame, while the fight goes on

    void Reset();

private:
    uint16_t Own() const;
    bool Cast();

    PlayerSelf& m_Self;
    uint16_t m_MageFirstSkill = 0, m_TaoFirstSkill = 0;
    bool m_BeginMageTaoFirstSkill = false;
    std::optional<uint32_t> mMageTaoSkillTime; // game clock of the last one
    uint32_t mMageTaoSkillWait = 0;            // milliseconds until the next
};
