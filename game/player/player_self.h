// The role that the user plays, from its entry into the world to its way out: it walks, aims and strikes as he says.
//
// Its frame is Update(): the order of the lines there is the order of the game. What has a state of its own is a part
// of its own: commands, targets, skills, charges, the automatic fight. The hero companion is one of these too, without
// the frame.
#pragma once

#include "game/base/door.h"
#include "game/player/auto_fight.h"
#include "game/player/first_skills.h"
#include "game/player/hero_control.h"
#include "game/player/move_requests.h"
#include "game/player/pick_up.h"
#include "game/player/player_commands.h"
#include "game/player/player_pointer.h"
#include "game/player/player_settings.h"
#include "game/player/player_targets.h"
#include "game/player/protection.h"
#include "game/player/skill_cool_downs.h"
#include "game/player/skill_costs.h"
#include "game/player/skill_reach.h"
#include "game/player/skill_use.h"
#include "game/player/stored_charges.h"
#include "game/roles/player.h"
#include "game/scene/scene_player.h"
#include "game/stores/item_owner.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class AssistantAI;
struct ItemDB;

// A skill that the player has learned.
struct PlayerSkillInfo {
    uint16_t ID = 0, LinkID = 0; // levels of one skill have the same link
    uint8_t Active = 0;          // of those that are switched on and off
    uint32_t Proficiency = 0;
    int32_t CDTime = 0;
    int32_t Site = 0; // in the window of skills
    bool Disable = false;
};

// The step of a quest that is followed by itself.
struct QuestAction {
    int m_questID = 0; // 0 is none
    bool m_hasMonsterTarget = false;
    ServerTile m_questPos{-1, -1};
    std::string TargetMapKeyName;
};

class PlayerSelf : public Player, public ItemOwner, public ScenePlayer {
public:
    static PlayerSelf* Get(); // none outside the world

    PlayerSelf();
    ~PlayerSelf() override;

    PlayerSettings Settings;
    PlayerCommands Commands{*this};
    PlayerTargets Targets{*this};
    SkillUse Spells{*this};
    SkillCosts Costs{*this};
    SkillReach Reach{*this};
    StoredCharges Charges;
    FirstSkills First{*this};
    AutoFight Auto{*this};
    Protection Potions{*this};
    PickUp Loot{*this};
    PlayerPointer Pointer{*this};
    AssistantAI& Assistant() { return *m_AssistantAI; }
    void SetAssistant(bool on);

    // ---- Life

    eRoleType RoleType() const override { return eRoleType::PlayerSelf; }
    void Init(uint64_t id) override;
    void OnDestroy() override;
    void Update() override;
    void OnPlayerAppear(); // the server has placed him
    void OnJumpMap();
    void OnReConnect();
    void OnRoleDie() override;
    std::string m_KillerName; // who struck him down last

    glm::vec3 ScenePosition() const override { return GetPosition(); }
    ::Tile SceneTile() const override { return RoleStep::Tile; }
    bool IsMoving() const override { return Role::IsMoving(); }
    bool IsAlive() const override { return ::Player::IsAlive(); }
    std::vector<::Tile> ScenePath() const override { return MovePath; }
    bool IsBehindScenery() const override;

    // Sends him somewhere; see PlayerCommands.
    void PushMoveCommand(::Tile tile, int32_t distance = 0, eMoveToAction action = eMoveToAction::None,
                         uint64_t target = 0)
    {
        Commands.PushMoveCommand(tile, distance, action, target);
    }

    // ---- Steps. Each is told to the server, which may refuse it; the role runs two steps ahead at most.

    bool CanMove() const;
    bool CanTurn() const;
    bool IsArounded() const; // every tile about him is closed
    ::Tile FrontTile() const { return RoleStep::Tile + Direction8::GetDirectionOffset(GetDir()); }
    protocol::move_type GetMoveType() const { return EnableRun() ? protocol::move_run : protocol::move_walk; }
    void Turn(eDirection8 direction); // in place; the server hears of it
    void TurnDirToAttacObj(const Aim& target);
    void MoveToTile(::Tile tile, bool run); // a step towards it, or aside
    void OnMoveAck(int32_t x, int32_t y, uint32_t idx, bool accepted);
    void ClearMoveReqList() { m_MoveRequests.Clear(); }
    int GetMoveNetDelayTick() const { return m_MoveRequests.GetMoveNetDelayTick(); }
    void SetDetchMoveReq(bool on) { m_MoveRequests.SetDetchMoveReq(on); }
    void OnSpellAck(uint16_t idx) { m_MoveRequests.OnSpellAck(idx); }
    void SendPaced(const protocol::SpellGrid& blow); // its tile is the client's
    bool HasSentNow() const { return m_MoveRequests.HasSentAt(Now()); }
    // The stick is held but doesn't move him.
    void EnableController() { m_DisableControllerMove = false; }
    void DisableController() { m_DisableControllerMove = true; }

    void MoveTo(::Tile tile, protocol::move_type moveType, int32_t distance, eMoveToAction action,
                uint64_t target) override;
    void StopMove(bool immediate) override;
    bool IsStayMove() const override;
    void OnArrive() override;
    void OnMoveAckNtf(int32_t x, int32_t y, int32_t moveType, bool forHero) override;
    void OnMoveFaild(int32_t x, int32_t y, bool wasRush) override;
    void SetPlayerWalk(bool walks) override;
    bool EnableRun() const override;
    // He stands where the server has him, with no step under way.
    bool IsSettled() const;

    // ---- Long ways: to a place, to a person, to another map, after someone

    // Nothing happens while there is another goal. `npc` is a kind of person; 0 and -1 are nobody.
    void SetAutoMove(int npc, int x, int z, const QuestAction* quest = nullptr);
    bool DoAutoMove();
    bool ProcessAutoMove(); // goes on with it; false when there is nothing to go on with
    bool AutoMoveTo(::Tile tile);
    void SetGoal(::Tile tile); // he goes there as soon as he is free
    bool HasAutoMove() const { return m_AutoMovePos != ::Tile::invalid; }
    ::Tile AutoMovePos() const { return m_AutoMovePos; }
    void ForgetAutoMove() { m_AutoMovePos = ::Tile::invalid; }
    void ClearAutoMoveData(); // and the way over other maps
    void ResetAutoQuestState() { m_QuestAction = {}; }
    const QuestAction& GetQuestAction() const { return m_QuestAction; }
    int m_AutoTaskID = 0;
    void Follow(uint64_t role);
    void StopFollow() { FollowTarget = m_FollowRoleID = 0; }
    bool IsFollowing() const { return FollowTarget != 0; }
    void TalkByTemplateID(uint64_t kind);
    void SetFlyShoePos(int x, int y, std::string map); // the server moves him there
    void FlyToAutoMoveEnd();
    void SelectNPC(Role& person); // begins a talk
    uint64_t m_SelectNpcID = 0;   // of the last one
    void PlayClickMoveEffect(::Tile tile);
    void DestroyClickMoveEffect();
    // Marks the place that he goes to; none hides it.
    static void ShowGoal(std::optional<glm::vec3> place);
    ::Tile m_TargetTile = ::Tile::invalid;    // that stick or tap chose last
    ::Tile m_LastClickTile = ::Tile::invalid; // that was tapped, for spells at a place

    // ---- Fights

    void Attack(const Aim& target); // from now on he is the attack object
    Aim AttackObject() const
    {
        return m_AttackGround != ::Tile::invalid ? Aim::Ground(m_AttackGround) : GetAttacRole();
    }
    bool HasAttackObject() const { return m_HasAttackObject; }
    void ClearAttacObj() override;
    void ClearAllAttacObject() override;
    void ForgetCounterTarget() { Targets.ForgetCounterTarget(); }
    void CancelAttack(bool on = true) { m_CancelAttakProc = on; }
    // He doesn't ride, or may fight on horseback.
    bool MayFightNow() const;
    bool IsStruckDown() const;
    bool IsSwinging() const; // a blow or a skill is being shown
    void Stand();
    void StrikeFromHere(int reach);
    bool CheckChiShaEnable(const Aim& target) const; // the thrust hits him
    int GetBlowReach(Role* target) const;            // with what is charged
    void ShowSkill(const SkillDB& skill, const glm::vec3& place, const std::vector<uint64_t>& targets,
                   const SkillCast& use = {});
    void SendJoinHitReq(uint16_t skill, uint64_t target); // with the hero
    int m_CurAttacLength = 1;                             // tiles
    bool m_UseSkillDirect = false;                        // the next blow begins at once
    bool m_FightOnHorse = false;
    void BeAttack(uint64_t attacker, int64_t hp, int64_t mp, int32_t type, int32_t skill) override;

    // ---- Mining and mounting

    bool CheckCanDig(::Tile tile); // begins to work there
    void LeaveMine() { m_DigMineTile = ::Tile::invalid; }
    void RideHorse(); // or gets off
    bool RestsFromMining() const;

    // ---- Items

    uint64_t GetID() const override { return DBID; }
    int64_t GetProperty(protocol::role_attr attribute) const override { return m_RoleProperty.Property[attribute]; }
    int64_t GetProperty(protocol::role_attr_ext attribute) const { return m_RoleProperty.Property64[attribute]; }
    bool IsInStall() const override { return GetInStallState(); }
    bool MayUseItems() const override { return m_RoleCanUseItem; }
    using ItemOwner::SendPkg;
    void SendPkg(const protocol::Layout& layout, const void* message) override;
    // True also when there is nothing to do, or when it has to wait for its skill.
    bool UseItem(uint64_t guid, bool tells = false) override;
    void PlayItemSound(int itemID, ITEMSOUNDTYPE sound) override;
    // The map has a list of what may not be used there.
    static bool ItemForbidInCurMap(uint16_t itemId);
    static bool ItemForbidInCurMap(std::string_view itemKeyName);
    // Of an item that counts its uses.
    static bool CheckCountCanUse(uint16_t useCount, uint16_t needCount);
    int GetPakageUsedSiteCount() const;
    void OnPackageChange() override; // tells the scripts
    int GetPrestigeData() const;
    void OnQueryPlayerStall(uint64_t player, bool force);

    bool m_ReadyToStall = false;
    HeroControl Hero{*this};

    // ---- Skills

    using ::Player::UseSkill;
    void UseSkill(uint16_t skill) override { Spells.UseSkill(skill); }
    std::vector<PlayerSkillInfo> m_PlayerSkillList;
    PlayerSkillInfo* FindSkill(uint16_t id);
    uint16_t GetSkillIDByLinkID(uint16_t link) const; // 0 when he hasn't learned it
    SkillCoolDowns m_SkillCDs, m_ItemCDs;             // the latter only where items have a clock of their own
    std::optional<CoolDown> GetSkillCD(uint16_t skill) const override;
    uint32_t GetClientSkillCD(const SkillDB& skill) const override { return SkillCoolDowns::Length(skill, Faster()); }
    uint32_t GetClientSkillChainCD(const SkillDB& skill) const override
    {
        return SkillCoolDowns::ChainLength(skill, Faster());
    }
    // The skill was used: it rests from now on, and its slots show it.
    void SkillOnCD(uint16_t skill);
    void ClearSkillCD(uint16_t skill);               // it was refused
    void InitSkillCD(uint16_t skill, uint32_t left); // of a rest that began before

protected:
    void OnNextPathIndex() override;
    void OnNoWay(::Tile tile, protocol::move_type moveType) override;
    void OnRushed() override { m_MoveRequests.Reset(); }
    bool MayStepOn() const override { return m_MoveRequests.ServerAckSucess(); }
    void OnAddMessageBuffState(const RoleBuffState& buff) override;
    void OnDestoryMessageBuffState(uint16_t buff) override;
    void UpdateState() override;
    void IdleProc() override;
    void WalkProc() override;
    void RunProc() override;
    void RushProc() override;
    void AttackProc() override;

private:
    struct Strike;

    void Listen(bool on);

    // Frames
    bool UpdateRequests();
    void ActByItself();
    void UpdateController();
    void SavePower();
    void ShowHighEffect();
    void UpdateAI();
    void FollowQuest();
    std::vector<uint16_t> LearnedSkills() const;
    int64_t Faster() const { return GetProperty(protocol::role_spell_speed_pct); }

    // Steps
    MoveRequests::Pace Pace() const;
    bool TestRunTo(::Tile first, ::Tile second) const;
    bool IsBlocked(::Tile from, eDirection8 direction, int steps) const;
    void GoTo(::Tile tile);
    void SendMoveReqToServer(::Tile tile, bool walk);
    void UpdateMovebyController();
    bool CheckStepEnd();
    bool DOEndMove();
    void StopHere();
    bool IsBusy() const; // in a movement that can't be broken off
    void UpdateFollow();
    bool IsGoalTaken();
    bool GoBeside();
    bool IsAtGate(::Tile tile) const; // through which his way leads
    bool ChooseGate();
    void EndAutoMove();
    void AutoFindMove();
    void GoToGate(); // of his way over other maps, if it begins on this one
    void UseFlyShoe();

    // Fights
    void BattleIdle();
    void SkillProc();
    void EndUseSkillProc();
    void DigMineProc();
    bool DoAttacEnd();
    void EndSwing();
    void Swing();
    Aim FindStrikeTarget();
    Strike ChooseStrike(const Aim& target, Role* behind, int distance) const;
    std::optional<Strike> SwitchedStrike(const Aim& target, Role* behind) const;
    bool SweepHits(const SkillDB& sweep) const;
    const SkillDB* StrikeSkill(uint16_t link) const;
    int CheckLongFireEnable(Role* target) const;
    struct Stored {
        int reach = 0; // 0 is none
        uint16_t link = 0;
    };
    Stored CheckLongPrestoredSkillEnable(const Aim& target) const;

    // Items
    bool PutOn(uint64_t guid, const ItemDB& row);
    void Apply(uint64_t guid, const ItemDB& row);

    uint64_t m_Character = 0; // whose settings these are
    std::unique_ptr<AssistantAI> m_AssistantAI;
    double m_UpdateGCTimer = 0; // seconds: since when he rests
    uint64_t m_HighEffect = 0;  // see RoleEffects

    MoveRequests m_MoveRequests;
    ::Tile m_CurMovePathTile = ::Tile::invalid; // that was asked for last
    std::optional<uint32_t> m_MoveFailedTick;   // game clock
    uint32_t m_MoveRefusal = 0;                 // milliseconds that he doesn't walk after that
    double m_LastControllerTime = 0;
    bool m_ControllerMove = false, m_DisableControllerMove = false;

    // The map on which his line came back. He is told of it once more, and goes on to where he was going.
    std::string m_BackOn;
    ::Tile m_AutoMovePos = ::Tile::invalid;
    int m_AutoMoveNpcID = -1;
    QuestAction m_QuestAction;
    uint64_t FollowTarget = 0;
    ::Tile m_FollowTargeTile = ::Tile::invalid;
    struct {
        int x = -1, y = -1;
        std::string map;
    } m_FlyShoe;
    bool m_UseFlyShoeMove = false;

    ::Tile m_AttackGround = ::Tile::invalid; // that he strikes, when it is nobody
    bool m_HasAttackObject = false;
    bool m_CancelAttakProc = false;
    std::optional<uint32_t> m_EndAttacTime;                               // game clock of the last blow
    std::optional<uint32_t> m_TickCheckCostEnoughForAnySkillInAttackProc; // game clock

    ::Tile m_DigMineTile = ::Tile::invalid;
    uint32_t m_DickSkillCDTick = 0; // milliseconds between two blows at a mine
    bool m_RideHorseSend = false;
    double m_RideHorseTimer = 0; // seconds; 0 while he still rides

    int m_SpecEquimentItem[3] = {}; // things of which two are worn take turns
    std::optional<uint32_t> m_LastQueryStallTick;
};
