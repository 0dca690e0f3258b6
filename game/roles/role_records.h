// What travels with roles: kinds, states, and what waits until it shows.
#pragma once

#include "game/overhead/hurt_type.h"
#include "game/protocol/appearance_messages.h"

#include <cstdint>
#include <string>

// What a role does in the client.
enum class eRoleType : int32_t { PlayerSelf, Player, Monster, Npc, Pet, Item, PlayerHero, MagicWeapon };
// What the servers count it as; models have such a kind too, 5 for any other.
enum roleType : int32_t { type_player, type_npc, type_monster, type_lansquenet, type_grid, __type_end__ };

enum RoleState : int32_t {
    STATE_NONE = -1,
    STATE_IDLE,
    STATE_IDLE2 = 2,
    STATE_BATIDLE,
    STATE_WALK,
    STATE_RUN,
    STATE_GATHER,
    STATE_ATTACK,
    STATE_DAMAGE,
    STATE_DIE,
    STATE_SKILL,
    STATE_RUSH,
    STATE_BACK,
    STATE_FOLLOW,
    STATE_SKILLWAIT,
    STATE_USESKILLWAIT,
    STATE_USESKILLEND,
    STATE_SKILLSTIFF,
    STATE_MOVEWAIT,
    STATE_DIG,
    STATE_DIGMINE,
    STATE_STALL,
    STATE_JOINHIT,
    STATE_MORPH,
};

// What a player does where a way ends.
enum class eMoveToAction : int32_t { None, PickUp, Talk, PathfindToTalk, AutoMode, DigMine };

// Health that shows when the blow is seen.
struct RoleHPDelayData {
    int64_t HPData = 0;
    uint32_t StartTick = 0; // game clock
    int32_t DelayTime = 0;
    bool HPInvalid = false; // something newer has come
};

struct RoleBuffState {
    uint16_t BuffID = 0;
    int32_t Stack = 0;
    uint32_t BuffLife = 0;
    uint32_t BuffStartTime = 0; // game clock
    uint64_t HostID = 0;        // who cast it; of one that gives another shape, the low 16 bits are the shape's model
    uint32_t NameColor = 0;     // 0 for none
    std::string BuffTipDesc;

    static RoleBuffState From(const protocol::BUFF_INFO& info);
};

// An effect that lasts as long as its buff.
struct RoleBuffEffect {
    uint16_t BuffID = 0;
    uint32_t Magic = 0;
    uint64_t Handle = 0; // see RoleEffects
    uint8_t Type = 0;    // of the buff; 1 is shown like a title
};

// A movement that goes on for a moment when its buff has ended.
struct DelayDestoryBuffer {
    uint16_t BuffID = 0;
    uint16_t BuffType = 0; // the attribute that moves
    uint32_t EndTime = 0;  // game clock
};

// A hit that waits until the weapon lands.
struct DelayAttac {
    uint64_t ActorGUID = 0, GUID = 0;
    int64_t Hp = 0, MPData = 0;
    int32_t Type = 0;
    uint32_t Time = 0; // game clock
    int32_t SkillID = 0;
    uint32_t Delay = 0;
};

struct SMonsterAppear {
    uint64_t GuiID = 0;
    uint32_t MonsterID = 0;
    uint8_t Status = 0; // 1 is dead
    uint16_t PosX = 0, PosY = 0;
    uint8_t Dir = 0;
    int64_t CurHP = 0, MaxHP = 0;
    int32_t MoveSpeed = 0;
    std::string MasterName;
    int32_t Level = 0; // of a servant
    int32_t AttacSpeed = 0;
    int32_t Camp = 0;
};

struct NPCAppear {
    uint64_t GuiID = 0;
    std::string NpcName;
    uint32_t TemplateID = 0;
    uint16_t PosX = 0, PosY = 0;
    uint8_t Dir = 0;
};
