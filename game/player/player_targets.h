// Whom the player has locked, whom he may attack, who attacked him, and how the common blow begins.
#pragma once

#include "game/player/aim.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class PlayerSelf;

class PlayerTargets {
public:
    explicit PlayerTargets(PlayerSelf& self) : m_Self(self) {}

    // ---- The locked one

    void SetCurSelectRole(Role* role); // none unlocks; one that can't be chosen changes nothing
    Role* LockRole() const;
    uint64_t GetSelectRoleID() const; // of the locked one, else of whom a skill or blow is for; 0 is nobody
    bool m_ClickUnSelect = true;      // a tap on the ground unlocks

    // ---- Who may be attacked

    static bool RoleAttacAble(const Role* role);
    bool CanAttackTarget(const Role* role) const;
    bool CheckAttackablePlayer(const Role* role) const; // by the attack mode

    // ---- The common blow

    // On the attack object, with another skill if one is given.
    void UseCommonAttack(uint16_t skill = 0);
    uint16_t GetCommonAttackSkillId() const;
    // One job strikes with a skill instead.
    void SetForbidAttackRoleIdSkillId(int job, int skill);
    std::string GetForbidAttackRoleIdSkillId() const; // "job,skill"
    void AttackAfterSwitchObject(Role& role);
    // The first tap chooses, the second strikes.
    void MouseAttack(Role& role);
    // At the tile in front of him, again and again.
    void SetForceAttacFlag(bool on) { m_ForceAttacFlag = on; }
    bool IsForced() const { return m_ForceAttacClick; }
    void EndForced() { m_ForceAttacClick = false; }

    // ---- Striking back. 0 is off, 1 is on without a target.

    uint64_t CounterAttackID() const { return m_CounterAttackID; }
    void SetCounterAttackID(uint64_t role) { m_CounterAttackID = role; }
    uint16_t m_CounterAttackSkillLinkId = 0; // 0 is the common blow
    void CounterAttackProcess(uint64_t attacker);
    void ForgetCounterTarget() { m_CounterAttackID = m_CounterAttackID != 0; }

    void AddAttacker(const Role& role);
    bool RemoveAttacker(const Role& role);
    std::vector<Role*> Attackers(); // of the last seconds, the latest first

    void Update(); // once a frame: drops who has gone
    void Reset();
    void Begin(); // of a role's stay

private:
    bool MayStay(const Role* role) const;
    void ForceAttack();

    PlayerSelf& m_Self;
    RoleRef m_SkillLockRole;
    int m_ForbidAttackRoleId = 0, m_SkillidToReplaceAttac = 0;
    std::optional<uint32_t> m_CommonAttackTimer, m_ForcedAt; // game clock
    bool m_ForceAttacFlag = false, m_ForceAttacClick = false;
    uint64_t m_CounterAttackID = 0;
    struct Attacker {
        uint64_t roleId;
        double lastTime; // seconds
    };
    std::vector<Attacker> m_Attackers;
};
