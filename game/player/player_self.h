// The role that the user plays, from its entry into the world to its way out.
#pragma once

#include "game/base/door.h"
#include "game/player/move_requests.h"
#include "game/player/skill_cool_downs.h"
#include "game/roles/player.h"
#include "game/scene/scene_player.h"
#include "game/stores/item_owner.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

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

class PlayerSelf : public Player, public ItemOwner, public ScenePlayer {
public:
    static PlayerSelf* Get(); // none outside the world
    // What belongs to his stay in the world goes. His hot keys are kept on the server while there is a connection.
    static void Leave(bool isDisconnected = false);

    ~PlayerSelf() override;
    eRoleType RoleType() const override { return eRoleType::PlayerSelf; }
    void Init(uint64_t id) override;
    void OnDestroy() override;

    glm::vec3 ScenePosition() const override { return GetPosition(); }
    ::Tile SceneTile() const override { return RoleStep::Tile; }
    bool IsMoving() const override { return Role::IsMoving(); }
    bool IsAlive() const override { return ::Player::IsAlive(); }
    std::vector<::Tile> ScenePath() const override { return MovePath; }

    void Update() override;
    std::string m_KillerName; // who struck him down last

    // ---- Ways. Each step is told to the server, which may refuse it; the role runs two steps ahead at most.

    // Once he stands and may go. What he is to do there comes with it.
    void PushMoveCommand(::Tile tile, int32_t distance = 0, eMoveToAction action = eMoveToAction::None,
                         uint64_t target = 0);
    void StopCommand();
    bool CanMove() const;
    bool CanTurn() const;
    void Turn(eDirection8 direction); // in place; the server hears of it
    void OnMoveAck(int32_t x, int32_t y, uint32_t idx, bool accepted);
    void ClearMoveReqList() { m_MoveRequests.Clear(); }
    int GetMoveNetDelayTick() const { return m_MoveRequests.GetMoveNetDelayTick(); }
    void SetDetchMoveReq(bool on) { m_MoveRequests.SetDetchMoveReq(on); }
    void EnableController() { m_DisableControllerMove = false; }

    void MoveTo(::Tile tile, protocol::move_type moveType, int32_t distance, eMoveToAction action,
                uint64_t target) override;
    void StopMove(bool immediate) override;
    bool IsStayMove() const override;
    void OnArrive() override;
    void OnMoveAckNtf(int32_t x, int32_t y, int32_t moveType, bool forHero) override;
    void OnMoveFaild(int32_t x, int32_t y) override;
    void SetPlayerWalk(bool walks) override;
    bool EnableRun() const override;

    // ---- Taps on the world

    void Tap(Role* role, ::Tile tile); // on someone, or on the ground
    void SelectNPC(Role& person);      // begins a talk

    // ---- Fights

    // Runs there and strikes until it is over.
    void PushAttackTargetCommand(Role& target);
    void OnSpellAck(uint16_t idx) { m_MoveRequests.OnSpellAck(idx); }
    void ClearAttacObj() override;

    uint64_t GetID() const override { return DBID; }
    int64_t GetProperty(protocol::role_attr attribute) const override { return m_RoleProperty.Property[attribute]; }
    int64_t GetProperty(protocol::role_attr_ext attribute) const { return m_RoleProperty.Property64[attribute]; }

    // ---- Items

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
    static inline Door<std::string()> MapKeyName{"which map the player is on"};
    // Of an item that counts its uses.
    static bool CheckCountCanUse(uint16_t useCount, uint16_t needCount);

    bool m_ReadyToStall = false;
    uint64_t m_CurHeroGUID = 0; // 0 without a hero

    // ---- Skills

    using ::Player::UseSkill;
    void UseSkill(uint16_t skill) override;
    std::vector<PlayerSkillInfo> m_PlayerSkillList;
    PlayerSkillInfo* FindSkill(uint16_t id);
    uint16_t GetSkillIDByLinkID(uint16_t link) const; // 0 when he hasn't learned it
    SkillCoolDowns m_SkillCDs;
    std::optional<CoolDown> GetSkillCD(uint16_t skill) const override;
    uint32_t GetClientSkillCD(const SkillDB& skill) const override { return SkillCoolDowns::Length(skill, Faster()); }
    uint32_t GetClientSkillChainCD(const SkillDB& skill) const override
    {
        return SkillCoolDowns::ChainLength(skill, Faster());
    }
    // The skill was used: it rests from now on, and its slots show it.
    void SkillOnCD(uint16_t skill);
    void InitSkillCD(uint16_t skill, uint32_t left); // of a rest that began before

protected:
    void OnNextPathIndex() override;
    void OnNoWay(::Tile tile, protocol::move_type moveType) override;
    void OnRushed() override { m_MoveRequests.Reset(); }
    bool MayStepOn() const override { return m_MoveRequests.ServerAckSucess(); }
    void WalkProc() override;
    void RunProc() override;
    void AttackProc() override;

private:
    MoveRequests::Pace Pace() const;
    bool TestRunTo(::Tile first, ::Tile second) const;
    void SendMoveReqToServer(::Tile tile, bool walk);
    void UpdateCommand();
    void UpdateMovebyController();
    void UpdateAttack();
    void Swing(Role& target);
    bool IsBusy() const; // in a movement that can't be broken off

    MoveRequests m_MoveRequests{[this](const MoveRequests::Request& request) {
        std::visit([this](const auto& message) { SendPkg(message); }, request);
    }};
    ::Tile m_CurMovePathTile = ::Tile::invalid; // that was asked for last
    struct MoveCommand {
        ::Tile tile;
        int32_t distance = 0;
        eMoveToAction action = eMoveToAction::None;
        uint64_t target = 0;
        bool waits = true; // until the step under way is over
    };
    std::optional<MoveCommand> m_MoveCommand;
    std::optional<uint32_t> m_PushCommandTimer, m_MoveFailedTick; // game clock
    bool m_AttackTarget = false;                                  // he goes for whom he attacks
    ::Tile m_LastTargetTile = ::Tile::invalid;
    std::optional<uint32_t> m_EndAttacTime; // game clock of the last blow
    ::Tile m_TargetTile = ::Tile::invalid;  // where the stick leads
    double m_LastControllerTime = 0;
    bool m_ControllerMove = false, m_DisableControllerMove = false;

    int64_t Faster() const { return GetProperty(protocol::role_spell_speed_pct); }
    bool PutOn(uint64_t guid, const ItemDB& row);
    void Apply(uint64_t guid, const ItemDB& row);

    int m_SpecEquimentItem[3] = {}; // things of which two are worn take turns
};
