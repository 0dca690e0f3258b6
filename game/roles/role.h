// Everyone who stands in the world: who he is, where he goes, what he does, how he looks. The role manager makes roles,
// updates them and keeps them for others when they are gone; whoever remembers one beyond a call holds a RoleRef.
// Main thread only.
//
// A role stands on a tile and walks along a path; its tile is already the next one while its body is still on the way.
// Members fall into groups: those of a life begin anew with each role that the object is used for.
#pragma once

#include "game/base/door.h"
#include "game/framework/go_node.h"
#include "game/models/animation_type.h"
#include "game/models/avatar.h"
#include "game/overhead/bind_role_action.h"
#include "game/roles/equipment_effects.h"
#include "game/roles/role_property.h"
#include "game/roles/role_records.h"
#include "game/scene/map.h"
#include "game/skills/skill_role.h"
#include "game/util/values/custom_map.h"

#include <glm/gtc/quaternion.hpp>

#include <array>
#include <cmath>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct AvatarDB;
struct BuffDB;
struct RolePlate;
struct SkillDB;
struct SkillEffectCfg;

// What else belongs to one use of a skill.
struct SkillCast {
    std::shared_ptr<CustomMap> map = nullptr; // values from the server, or none
    uint64_t refTarget = 0;                   // whom its bullets hit
    bool isPrepareSkill = false;              // it is only being charged
    uint64_t itemID = 0;                      // a charm that it takes
    int32_t part = 0;                         // see SkillPlayer::SkillState
};

// What each frame looks at, for hundreds of roles: on one line of the processor's cache.
struct alignas(64) RoleStep {
    glm::vec3 m_Position{0};
    float CurrentMoveSpeed = 0; // units in a second
    glm::vec3 m_StepGoal{0};
    bool m_Moving = false;
    enum : uint8_t { Busy, Walks, Rests } m_Pace = Busy; // the others need no update until something happens
    uint64_t DBID = 0;
    ::Tile Tile = ::Tile::invalid;
    uint8_t m_Sight = 0; // who sees it: 1 the player, 2 his hero

    // A step that the server has told and that nobody has looked at yet: see Role::TakeStep.
    bool m_IsStepTold = false;
    int8_t m_ToldMoveType = 0;
    uint16_t m_ToldX = 0, m_ToldY = 0;

    // False when it must be updated in full.
    bool GoOn(float seconds)
    {
        if (m_Pace != Walks)
            return m_Pace == Rests;
        const glm::vec2 way(m_StepGoal.x - m_Position.x, m_StepGoal.z - m_Position.z);
        const float distance = glm::dot(way, way), step = CurrentMoveSpeed * seconds;
        if (distance <= step * step)
            return false;
        const float part = step / std::sqrt(distance);
        m_Position.x += way.x * part;
        m_Position.z += way.y * part;
        return true;
    }
};

// On the way whereto.
struct RoleMove {
    ::Tile MoveToEnd = ::Tile::invalid;
    int32_t MoveToDistance = 0; // the way ends so many tiles before
    eMoveToAction MoveToAction = eMoveToAction::None;
    uint64_t MoveToTarget = 0;
    int32_t MovePathIndex = 0;    // of the tile that is walked to
    int32_t CurrentMoveSteps = 0; // since it began to move
    int32_t m_RunStartIndex = -1; // where the next run of two tiles begins; -1 isn't followed
    protocol::move_type m_CurrentMoveType = protocol::move_run;
    float m_StayMoveTimer = 0; // seconds that a step has been held
    uint32_t m_ArrivedAt = 0;
    float m_TimeLeft = 0; // seconds of this frame, after a step's end
    uint32_t m_TileType = 0;
    bool IsSideWays = false;

    // What came before the map did waits for it, as the server counted it.
    bool m_PlaceWaits = false, m_PlaceIsServers = false;
    ::Tile m_ServerPos = ::Tile::invalid;
    bool m_ServerPosWait = false;

    ::Tile m_TakeGrid = ::Tile::invalid; // that it blocks for others
    bool m_HoldsGrid = false;
    bool m_NeedTakeGrid = true;
    bool m_NeedReleaseGrid = false;
};

// What it does and may do.
struct RoleStatus {
    bool IsDead = false;
    bool m_DeadEnd = false; // its death was seen to the end
    bool m_ShowDieBody = true;
    uint32_t m_StartDieTime = 0; // when the corpse began to fade; 0 hasn't
    bool m_InAttackBackState = false, m_InRushState = false;
    bool m_IsGhost = false, m_IsStone = false, m_InInvisiableState = false;
    bool m_EnableWalk = true, m_EnableRun = true, m_EnableTurnDir = true, m_EnableUseSkill = true,
         m_EnableAttack = true;
    bool m_IsSelectTalk = false; // choosing it begins a talk
    int32_t m_ShiftMoveSpeed = 0;
    float m_ShiftAnimSpeed = 1;
    uint32_t m_MorphID = 0; // the model that it is turning into
    bool m_NeedMorph = false;
    bool m_AbortFollowOnFail = false;
    bool m_ShowHeadInfo = true;
    double UpdateAfterImageTimer = 0;
    std::vector<RoleHPDelayData> m_HPDelayList;
    std::vector<RoleBuffState> m_RoleBuffInfo; // in the order of arrival
    std::vector<DelayDestoryBuffer> m_DelayDestoryBuff;
};

using AvatarParts = std::array<uint32_t, AVATAR_NUM>; // models

// What it is seen as.
struct RoleLook {
    AvatarParts m_AvatarPartList{};
    int32_t m_ModelRoleType = type_grid;
    int32_t m_ModelGender = protocol::gender_null;
    bool m_OnHorse = false;
    bool m_RideHorseChange = false; // the next movement begins without fading
    bool IsHiddenModel = false;     // there are too many others
    bool m_UniformState = false;
    bool m_ForeceShowAvatar = false; // isn't seen through while it hides
    bool m_IsDrawWanted = true;      // scripts may hide it
    int32_t m_HidingSkills = 0;
    uint32_t m_AvatarModuleID = 0; // of a buff
    int32_t m_RandomMotionIndex = 0;
    bool m_AvatarEnableRideHorse = false;                       // the buff's shape may ride
    float m_AvatarAlpha = 1;                                    // of a corpse that fades
    engine::Color m_AvatarRenderColor = engine::Color::White(); // of buffs
    engine::Color m_TeamRenderColor{0, 0, 0, 0};                // in its place while it is seen
};

class Role : public SkillRole, public RoleStep, public RoleMove, public RoleStatus, public RoleLook {
public:
    static constexpr const char* CAMERA_BONE = "camera";

    Role();
    ~Role() override;

    // ---- Who

    uint64_t GetID() const override { return DBID; }
    CRoleProperty m_RoleProperty;
    roleType m_RoleType = type_player;
    uint64_t m_MasterGuid = 0;
    std::unique_ptr<CustomMap> m_Custom; // none until the server sends some

    virtual eRoleType RoleType() const = 0;
    void SetID(uint64_t id) { DBID = id; }
    bool IsMonster() const { return RoleType() == eRoleType::Monster; }
    bool IsNpc() const { return RoleType() == eRoleType::Npc; }
    bool IsPlayerSelf() const override { return RoleType() == eRoleType::PlayerSelf; }
    bool IsItem() const override { return RoleType() == eRoleType::Item; }
    bool IsMagicWeapon() const { return RoleType() == eRoleType::MagicWeapon; }
    bool IsPlayer() const;
    bool IsPlayerHero() const; // another player's too
    virtual bool HasMaster() const { return !GetMasterName().empty(); }
    void SetCustom(const CustomMap& values);
    int32_t Job() const { return m_RoleProperty.Job(); }
    int32_t Gender() const override { return m_RoleProperty.Gender(); }
    std::string name() const override { return m_RoleProperty.roleName; }
    void SetName(std::string_view name) override;

    // ---- Life, as the role manager leads it

    // For a new role: everything of the last one's life goes.
    virtual void Init(uint64_t id);
    virtual void ResetParam(); // it comes into view again
    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override;
    // After its update: whether it needs the next one, when nothing is drawn.
    void ChoosePace();

    // ---- Place. The position is the role's own; its object follows once a frame.

    using GONode::SetPosition;
    using GONode::SetRotation;
    glm::vec3 GetPosition() const override { return m_Position; }
    void SetPosition(const glm::vec3& position) override;
    glm::quat GetRotation() const override { return glm::angleAxis(glm::radians(m_Yaw), glm::vec3(0, 1, 0)); }
    void SetRotation(const glm::quat& rotation) override;
    float Yaw() const { return m_Yaw; } // degrees about the upright axis, from +z
    void SetYaw(float degrees, bool immediate);

    // Puts it on a tile; what lies outside the map changes nothing.
    virtual void SetPositionTile(int32_t x, int32_t z, bool changePos, bool fromServer);
    void SetGridPos(int32_t x, int32_t z) { SetPositionTile(x, z, true, false); }
    ::Tile GetCurGridPos() const override; // below its body
    bool IsTileType(uint32_t bits) const { return m_TileType & bits; }
    // By the regions of the map: no tile of the sample has the bit SafeZone.
    bool IsInSafeZone() const { return IsInSafeZone(Tile); }
    static bool IsInSafeZone(::Tile tile);
    void SetServerPos(int32_t x, int32_t y, bool local);
    ::Tile GetServerPos();
    bool BackToServerPos(); // answers whether it had to
    // Blocks the server's tile for others, and frees it. Of a message for the hero neither happens.
    virtual void TakeGrid(int32_t x, int32_t y, bool forHero);
    virtual void ClearTakeGrid(bool forHero);
    void SetNeedTakeGrid(bool need);
    void SetNeedReleaseGrid(bool release); // others may walk through it
    void SetHeightDirty()
    {
        m_HeightDirty = true;
        m_Pace = Busy;
    }

    // ---- Ways

    std::vector<::Tile> MovePath; // from where the way began
    virtual void MoveTo(::Tile tile, protocol::move_type moveType, int32_t distance = 0,
                        eMoveToAction action = eMoveToAction::None, uint64_t target = 0);
    bool CanArrive(::Tile tile, int32_t distance) const;
    // One step as the server says, or a jump onto its tile for move_rush.
    void DirectMoveTo(int32_t x, int32_t z, protocol::move_type moveType);
    // The server has it there now: it goes there.
    virtual void OnMoveAckNtf(int32_t /*x*/, int32_t /*y*/, int32_t /*moveType*/, bool /*forHero*/) {}
    // That is told far more often than anyone looks, so it goes at the end of the frame, or when it is asked for by its
    // id. No script runs meanwhile: TellTurn lets them know, once a frame, which way it looks now.
    void TellStep(ServerTile tile, protocol::move_type moveType)
    {
        m_ToldX = uint16_t(tile.x);
        m_ToldY = uint16_t(tile.y);
        m_ToldMoveType = int8_t(moveType);
        m_IsStepTold = true;
    }
    void TakeStep()
    {
        if (m_IsStepTold) [[unlikely]]
            GoAsTold();
    }
    void TellTurn() { TellTurn(m_DirValue); }
    // At once, or where the step under way ends.
    virtual void StopMove(bool immediate);
    virtual bool IsStayMove() const { return false; }
    bool MovesLegs() const;      // as who walks or runs, also in the saddle
    bool IsBetweenSteps() const; // somebody else, who has only just arrived
    virtual void OnArrive();
    bool IsMoving() const { return m_Moving; }

    // ---- Facing

    eDirection8 m_DirValue = eDirection8::Up;
    eDirection8 GetDir() const override { return m_DirValue; }
    void SetDir(eDirection8 direction); // tells the scripts
    void LookAt(const glm::vec3& point) override { LookAt(point, false); }
    void LookAt(const glm::vec3& point, bool immediate);
    void LookAtTile(::Tile tile, bool immediate);
    void LookAtRole(const Role& role, bool immediate) { LookAtTile(role.Tile, immediate); }
    void TurnDir(eDirection8 direction);
    virtual void OnServerTurnDir(int32_t direction) { TurnDir(eDirection8(direction & 7)); }

    // ---- What it does

    RoleState m_CurState = STATE_NONE;
    ACTION m_CurAction = AVATARACTION_STAND;
    uint32_t m_BattleIdleTime = 200, m_BattleIdleStartTime = 0;
    uint32_t m_BaseAttackStillTick = 0, m_CurAttackStillTick = 0;
    uint32_t m_DieStTime = 2000;
    uint32_t m_MoveSkillUseTime = 0;
    int32_t m_BaseRunSpeed = 0;
    float m_Speed = 0, m_SpeedExtra = 0;
    bool m_PlayerOverWeight = false;
    bool m_RoleCanUseItem = true;
    uint64_t LastTarget = 0;
    uint64_t m_FollowRoleID = 0;

    // False when the state can't be taken now.
    virtual bool SetCurStatus(RoleState state);
    RoleState GetCurStatus() const { return m_CurState; }
    void SetCurAction(ACTION action) override;
    bool IsEndFrame() const; // the action was played to its end
    virtual bool EnableRun() const;
    void SetRunSpeed(int32_t speed);
    void SetSpeed(float speed) { m_Speed = m_SpeedExtra + speed; }
    void SetSpeedExtra(float extra) { m_SpeedExtra = extra; }
    void SetFollowPlayerID(uint64_t role, bool abortOnFail);
    void OnRideHorseNtf(bool riding);
    void Morph(uint32_t model);
    virtual void SetRushState();
    void InitBaseAttackStillTick();

    bool IsAlive() const override { return !IsDead; }
    virtual bool AllowSelectCorpse() const { return false; }
    bool IsAliveOrAllowSelectCorpse() const { return IsAlive() || AllowSelectCorpse(); }
    virtual bool CanSelect() const { return true; }
    virtual void Die();
    virtual void OnRoleDie() { Die(); }
    void SetRoleAlive(bool alive);
    void OnRoleRelive();
    bool IsInVisible() const { return m_IsGhost || m_InInvisiableState; }

    // Shows it: its movement, its effects, and where the role turns.
    virtual void UseSkill(const SkillDB* skill, const glm::vec3& point, const std::vector<uint64_t>& targets,
                          const SkillCast& use = {});
    void StopSkill(uint16_t skill);
    bool ShowsSkillEffects() const override;
    // What a skill looks like on whom it hits.
    void PlayHitEffect(int32_t skill);
    void PlayMagic(int32_t magic, std::string_view bone = {});
    void ShowHurtMagic(const SkillDB* skill);
    int32_t GetEffectID(const SkillDB* skill, bool beAttack) const;
    static float GetSkillTimeRate(const SkillDB* skill, int32_t spellSpeedPercent);

    // ---- Hits and buffs

    virtual void BeAttack(uint64_t attacker, int64_t hp, int64_t mp, int32_t type, int32_t skill);
    virtual void OnAttacMiss(int32_t type); // 1 missed, 2 immune
    void AddHPDelayData(int64_t hp, int32_t delay);
    void InvalidHPDelayData();
    void AddBuffState(RoleBuffState buff);
    void EndBuffState(uint16_t buff); // a movement that it causes ends a moment later
    void DoDestoryBuff(uint16_t buff, uint16_t type = 0);
    void ClearBuff();
    bool HasBuff(uint16_t buff) const { return FindBuff(buff); }
    const RoleBuffState* FindBuff(uint16_t buff) const;
    bool IsBuffGroupOnRole(uint8_t group) const;
    bool IsMagicShieldOnRole() const;
    bool IsBuffWuDiOnRole() const;                 // neither blows nor spells hurt it
    bool HasTaoSkill1() const;                     // its defence against spells is raised
    bool HasTaoSkill2() const;                     // and that against blows
    uint32_t GetBuffLeftTime(uint16_t buff) const; // seconds; 0 for one without a limit
    void SetBuffTips(uint16_t buff, std::string text);
    void ShowBuffMagic(bool show); // their effects, without those that are titles
    void SetAttackBackState();
    void DoRoleBack(::Tile tile); // it slides there, facing who pushes
    // What it looks like while a buff gives it another shape, else none.
    const AvatarDB* GetAvatarData() const;

    // ---- Over its head

    virtual void Render(bool /*show*/) {} // once a frame; without `show` only what is always seen
    void SetHurtNum(int64_t number, HurtType type, int direction = -1);
    void SetRoleTalkString(std::string_view text);
    int32_t CreateBindRoleImage(const BindRoleAction::Images& images); // answers its tag; -1 when nothing is drawn
    void AddBindRoleAction(int32_t tag, const NodeAction& action);
    void ReleaseHead();                                           // all of it
    const RolePlate* ShownPlate() const { return m_Plate.get(); } // none when there is nothing
    glm::vec3 HeadPoint() const { return m_Position + glm::vec3(0, Height, 0); }
    bool GetShowPlayerNameVisibleInSetting() const;
    static bool GetHideHpInSetting();
    static bool IsOn(int basicSetting); // see BasicSetting

    // ---- What it looks like. Others than humans wear no parts.

    Avatar* RoleAvatar() const override { return m_RoleAvatar.Get(); }
    Avatar* MountAvatar() const override { return m_MountAvatar.Get(); }
    void SetModel(uint32_t model); // 0 hides it
    bool IsAvatarLoading() const override { return !m_AwaitedBody.empty(); }
    void RefreshAvatar();
    void SetAvatarPart(int part, uint32_t model);
    void SetAvatarComponent(int part, uint32_t model);
    void RefreshEquip(int site);
    // An effect on something that it wears; 0 takes all from that part.
    void SetEquipMagic(int part, uint32_t magic);
    const EquipmentEffects& EquipMagic() const { return m_EquipMagic; }
    virtual uint32_t GetHairStyle() const { return m_RoleProperty.HairStyle; }
    bool IsLeftHandWeapon() const { return m_RoleProperty.IsLeftWeapon; }
    int32_t ModelGender() const { return m_ModelGender ? m_ModelGender : Gender(); }
    bool InAvatarBuffState() const { return m_AvatarModuleID != 0; }
    bool RoleOnHorse() const override { return m_OnHorse && m_AvatarPartList[AVATAR_HORSE]; }
    void SetMagicWeaponID(uint32_t item); // floats behind it; 0 takes it away
    void SetAvatarScale(float scale);
    virtual void UpdateModelScale();
    // A plain one on the ground, in place of the shape that the light throws.
    virtual void SetStaticShadow(bool on);
    float Height = 2; // of the head above the feet
    virtual void RefreshHeight();
    glm::vec3 GetBonePos(std::string_view bone) const override;
    float GetColliderHeight() const override;
    virtual bool IsHightLightSpriteWhenSelected() const { return true; }
    void SetSelected(bool selected) { m_Selected = selected; }
    void Hide(bool hide) override;
    bool GetShowAvater() const; // whether the player wants to see it
    bool IsDrawn() const { return active(); }

    // ---- Movements of the model

    bool PlayAnimation(ACTION action, float speed = 1, float start = 0,
                       eAniamtionWrapMode wrap = eAniamtionWrapMode::Default) override;
    bool IsPlayingAnim(ACTION action) const override;
    float GetAnimationLength(ACTION action) const override;
    bool IsModelHidden() const override { return IsHiddenModel; }
    void StopAllAnimation();

    void PlaySound(const std::string& sound) const; // by its file's name, where the role is

protected:
    static ::Map& World();      // the map that all stand on
    static uint32_t Now();      // game clock
    virtual RolePlate& Plate(); // made when it is asked for
    virtual std::string OnBadKeyWord(std::string_view text) const { return std::string(text); }
    template <class T>
    T& PlateOf()
    {
        if (!m_Plate)
            m_Plate = std::make_unique<T>();
        return static_cast<T&>(*m_Plate);
    }
    std::unique_ptr<RolePlate> m_Plate; // none while it shows nothing over its head

    // What the player's own role adds to a way: it has commands that end with it.
    virtual void OnNoWay(::Tile, protocol::move_type) {}
    virtual void OnRushed() {}
    virtual void OnNextPathIndex() {}
    virtual bool MayStepOn() const { return true; } // the server keeps up with it
    virtual void OnTileChanged(::Tile oldTile);
    virtual void OnSafeZoneChanged() {} // the tile's bit; for IsInSafeZone nothing calls it
    virtual void UpdateState() {}
    virtual void UpdateDieEffect() {}
    virtual bool IsBehindScenery() const { return false; } // and shines through it
    virtual bool ShowsBody() const { return !IsDead || m_ShowDieBody; }
    virtual void UpdateAvatarPart() {}
    // Nothing of its own that goes on in each frame.
    virtual bool IsAtLeisure() const { return false; }
    virtual void OnAvatarPrepared();

    void TellTurn(eDirection8 direction);
    AvatarLook Look() const;
    void TakeServerPos(int32_t x, int32_t y, bool forHero); // and the tile, while it lives
    enum class Shadow { None, Plain, Thrown };
    void ShowShadow(Shadow shadow);
    void DropMount();
    void UpdateCollider();
    void SetDeadState(bool dead);
    bool RidesLoadedMount() const;
    void Keep(ACTION action, float speed = 1); // sets it and plays it unless it plays
    void BattleIdleProc();
    void SkillProc();
    void MorphProc();
    void AttactBackProc();
    void FollowProc();
    // A buff comes, perhaps again, or goes: before anything changes.
    virtual void OnAddMessageBuffState(const RoleBuffState& /*buff*/) {}
    virtual void OnDestoryMessageBuffState(uint16_t /*buff*/) {}
    // A buff gave it another shape, or took that away.
    virtual void UpdateAvatarBuffProperty() {}
    virtual void OnShieldEnd() {}
    void ShowTitleTypeBuff(bool show);
    void ShowHit(uint64_t attacker, int64_t hp, int64_t mp, int32_t type, bool mayFlinch);
    static HurtType HurtTypeOf(int32_t type, bool isSelf);

private:
    void InitParam();
    void InitAvatar();
    void Load(std::string& awaited, uint32_t model, void (Role::*call)(std::string, engine::GameObject*));
    void CancelLoading(std::string& awaited, void (Role::*call)(std::string, engine::GameObject*));
    void CancelLoading();
    int32_t CharmEffectID(const SkillDB& skill, uint64_t item) const;
    float SkillSpeed(const SkillDB& skill, const SkillEffectCfg& effect) const;
    void GoAsTold();
    void UpdateMove();
    void UpdateMoveSpeed();
    void NextPathIndex();
    bool Glide(float seconds);
    bool FindWayAround();
    void LookAtMoveTarget();
    void UpdateRotation();
    void UpdateHeight();
    void UpdatePos();
    void UpdateDelayHP();
    void UpdataDelayDestoryBuff();
    void UpdateAfterImage();
    void CheckBuffState(const BuffDB& row, bool adding);
    void RefreshBuffLook();
    void RefreshBuffShape();
    void ShowBuffEffect(const BuffDB& row);
    void RemoveBuffEffect(uint16_t buff);
    void RemoveMagicWeapon();
    void UpdateAvatar();
    void PlaceObject();
    void UpdateModelGenderJob(uint32_t model);
    bool IsModelWithheld() const;
    void OnAvatarLoaded(std::string id, engine::GameObject* model);
    void OnMountAvatarLoaded(std::string id, engine::GameObject* model);
    void Prepare();
    float SeatHeight() const;
    ACTION MotionOf(ACTION action, float& speed) const;
    std::string MotionNameOf(ACTION action) const;
    void PlayAvatarPartAnimation(ACTION action, float speed);
    eAniamtionWrapMode WrapOf(ACTION action, float start, eAniamtionWrapMode told) const;
    void LearnMotion(const std::string& name) const;
    void PlayMountAnimation(ACTION action, float speed, float start, eAniamtionWrapMode wrap);

    float m_Yaw = 0, m_ToYaw = 0;
    float m_Ground = 0; // below it
    bool m_RotateDirty = false, m_HeightDirty = true, m_ChangeHeight = false, m_ObjectIsBehind = true;
    bool m_TurnsQuietly = false, m_HasTurned = false; // the scripts haven't heard of it yet
    bool NeedShowStaticShadow() const;
    NodeRef<Avatar> m_RoleAvatar, m_MountAvatar;
    NodeRef<ModelObj> m_ShadowObj;             // none until it is wanted
    std::string m_AwaitedBody, m_AwaitedMount; // models that are being loaded
    bool m_Selected = false;                   // until it dies
    std::vector<RoleBuffEffect> m_BuffEffects;
    EquipmentEffects m_EquipMagic;
    NodeRef<Role> m_pMagicWeapon;
};

using RoleRef = RoleHandle<Role>;

// The same for what is chosen: a role that died is none, unless its corpse may be chosen.
class SavedRole {
public:
    SavedRole() = default;
    SavedRole(::Role* role) : m_Role(role) {}
    ::Role* Role() const
    {
        ::Role* const role = m_Role.Get();
        return role && role->IsAliveOrAllowSelectCorpse() ? role : nullptr;
    }

private:
    RoleRef m_Role;
};
