// What the interface has the player's role do: sticks, skill bars, the maps and the buttons of the main interface ask
// here. The role's own room fills it in; what is missing says so.
#pragma once

#include "game/base/door.h"

#include <cstdint>

struct Tile;
class Role;

struct PlayerControls {
    // ---- The stick. It writes ControllerMgr, which the role reads in its own steps.

    static inline Door<void()> EnableController{"letting the stick move the player"};
    static inline Door<void()> CancelSkillMoveAttack{"a stick that ends a chase"};

    // ---- What it does by itself

    static inline Door<bool()> IsAutoAttac{"the automatic fight"};
    static inline Door<void(bool on)> SetAutoAttac{"the automatic fight"};
    static inline Door<bool()> IsAutoPickUpItem{"the automatic pick-up"};
    static inline Door<void(bool on)> SetAutoPickUpItem{"the automatic pick-up"};
    static inline Door<void()> CancelAutoPickUpItem{"the automatic pick-up"};
    static inline Door<void()> ResetAutoQuestState{"quests that the player follows by himself"};
    // Over several maps if need be.
    static inline Door<void(Tile to)> SetAutoMove{"long ways of the player"};
    enum Way { None, ToPlace, ToQuest };
    static inline Door<Way()> GetAutoMove{"long ways of the player"};
    static inline Door<void()> FlyToAutoMoveEnd{"shoes that fly to the end of a way"};
    static inline Door<void(Role& person)> SelectNPC{"the way to a talk"};

    static inline Door<void()> Ride{"getting on a mount and off it"};

    // Of his steps to the server and back, in milliseconds.
    static inline Door<int()> MoveDelay{"how long the player's steps take"};

    // ---- Skills. One that is used in two steps is prepared first, and used where the next tap is.

    static inline Door<bool(uint16_t skill)> HasSkill{"the player's skills"};
    // Of that family of skills, the level that the player has; 0 for none.
    static inline Door<uint16_t(uint16_t linkage)> GetSkillIDByLinkID{"the player's skills"};
    static inline Door<bool(uint16_t skill)> IsSwitchedOff{"the player's skills"};
    static inline Door<bool(uint16_t skill)> SkillForbidInCurMap{"skills that maps forbid"};
    static inline Door<void(uint16_t skill)> UseSkill{"the player's skills"};
    // With the attack that the role's job has. None hits the air in front of it.
    static inline Door<void(Role* target)> UseCommonAttack{"the player's blows"};
    // The job's first skill in place of a blow. False when it has none, or can't use it now.
    static inline Door<bool()> CheckMageTaoUseFirstSkill{"a mage's first skill in place of blows"};
    static inline Door<bool(uint16_t skill)> IsMageTaoFirstSkill{"a mage's first skill in place of blows"};
    static inline Door<void(bool on)> ForceAttack{"attacks on those who are no enemies"};
    static inline int m_PrepareSkillID = -1; // none

    // ---- Targets

    static inline Door<Role*()> GetNearestMonster{"looking for the nearest monster"};
    static inline Door<Role*()> GetNearestAttackablePlayer{"looking for the nearest enemy"};
    static inline Door<bool(const Role& target)> CanReach{"targets behind walls"};
    // The next one of those around; false when there is none.
    static inline Door<bool()> SelectNextPlayer{"going through the players around"};
    static inline Door<bool()> SelectNextMonster{"going through the monsters around"};
};
