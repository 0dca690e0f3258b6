// What the interface has the player's role do beside walking: skill bars and buttons ask here. The room of the player's
// fights fills it in; what is missing says so.
#pragma once

#include "game/base/door.h"
#include "game/base/owner.h"
#include "game/scene/tile.h"

#include <cstdint>

class Role;

struct PlayerControls {
    // ---- By himself

    static inline Door<bool()> IsAutoAttac{"the automatic fight"};
    static inline Door<void(bool on)> SetAutoAttac{"the automatic fight"};
    static inline Door<bool()> IsAutoPickUpItem{"the automatic pick-up"};
    static inline Door<void(bool on)> SetAutoPickUpItem{"the automatic pick-up"};
    static inline Door<void()> ResetAutoQuestState{"quests that the player follows by himself"};
    // On a map he was shown the place: whatever he did by himself ends, and he goes there. To the person of that number
    // in the table, if there is one.
    static void WalkTo(Tile tile, int person = -1);
    static inline Door<void(Tile tile, int person)> SetAutoMove{"long ways of the player"};
    enum Way { None, ToPlace, ToQuest };
    static inline Door<Way()> GetAutoMove{"long ways of the player"};
    static inline Door<void()> FlyToAutoMoveEnd{"shoes that fly to the end of a way"};
    static inline Door<void()> Ride{"getting on a mount and off it"};
    // A drag of the stick ends a chase, and the way to something on the ground.
    static inline Door<void()> CancelSkillMoveAttack{"a stick that ends a chase"};
    static inline Door<void()> CancelAutoPickUpItem{"the automatic pick-up"};

    // ---- Blows and skills. A skill that is used in two steps is prepared first, and used where the next tap is.

    static inline Door<bool(uint16_t skill)> SkillForbidInCurMap{"skills that maps forbid"};
    // With the attack that the role's job has. Without a target at the nearest monster, or into the air.
    static inline Door<void(Role* target)> UseCommonAttack{"the player's blows"};
    // The job's first skill in place of a blow. False when it has none, or can't use it now.
    static inline Door<bool()> CheckMageTaoUseFirstSkill{"a mage's first skill in place of blows"};
    static inline Door<bool(uint16_t skill)> IsMageTaoFirstSkill{"a mage's first skill in place of blows"};
    static inline Door<void(bool on)> ForceAttack{"attacks on those who are no enemies"};
    static inline Owned<Owner::Role, int> m_PrepareSkillID = -1; // none

    // ---- Targets

    static inline Door<Role*()> GetNearestMonster{"looking for the nearest monster"};
    static inline Door<Role*()> GetNearestAttackablePlayer{"looking for the nearest enemy"};
    static inline Door<bool(const Role& target)> CanReach{"targets behind walls"};
    // The next one of those around; false when there is none.
    static inline Door<bool()> SelectNextPlayer{"going through the players around"};
    static inline Door<bool()> SelectNextMonster{"going through the monsters around"};
};
