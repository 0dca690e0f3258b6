// What the interface has the player's role do beside walking: skill bars and buttons ask here. Without a player in the
// world nothing happens, and the answer is none.
#pragma once

#include "game/base/owner.h"
#include "game/scene/tile.h"

#include <cstdint>

class Role;

struct PlayerControls {
    // ---- By himself

    static bool IsAutoAttac();
    static void SetAutoAttac(bool on);
    static bool IsAutoPickUpItem();
    static void SetAutoPickUpItem(bool on);
    static void ResetAutoQuestState();
    // On a map he was shown the place: whatever he did by himself ends, and he goes there. To the person of that number
    // in the table, if there is one.
    static void WalkTo(Tile tile, int person = -1);
    enum Way { None, ToPlace, ToQuest };
    static Way GetAutoMove();
    static void FlyToAutoMoveEnd();
    static void Ride();
    // A drag of the stick ends a chase, and the way to something on the ground.
    static void CancelSkillMoveAttack();
    static void CancelAutoPickUpItem();

    // ---- Blows and skills. A skill that is used in two steps is prepared first, and used where the next tap is.

    static bool SkillForbidInCurMap(uint16_t skill);
    // With the attack that the role's job has. Without a target at the nearest monster, or into the air.
    static void UseCommonAttack(Role* target);
    // The job's first skill in place of a blow. False when it has none, or can't use it now.
    static bool CheckMageTaoUseFirstSkill();
    static bool IsMageTaoFirstSkill(uint16_t skill);
    static void ForceAttack(bool on);
    static inline Owned<Owner::Role, int> m_PrepareSkillID = -1; // none

    // ---- Targets

    static Role* GetNearestMonster();
    static Role* GetNearestAttackablePlayer();
    static bool CanReach(const Role& target);
    // The next one of those around; false when there is none.
    static bool SelectNextPlayer();
    static bool SelectNextMonster();
};
