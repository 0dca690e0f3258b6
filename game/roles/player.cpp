#include "game/roles/player.h"

#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/models/audio_define.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/roles/role_sounds.h"
#include "game/session/cloud_mode.h"
#include "game/settings/basic_setting.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr uint32_t kBattleWait = 3000;           // milliseconds with the weapon raised
constexpr uint32_t kRushPatience = 100;          // milliseconds until a rush must be confirmed
constexpr uint16_t kMoveBuff = 71;               // says that a spell moved him
constexpr uint8_t kMount = 14, kOnFootMount = 1; // ItemDB::SubType and JuJuType

} // namespace

// ---- Life

void Player::Init(uint64_t id)
{
    Role::Init(id);
    m_RoleType = type_player;
    m_BattleIdleTime = kBattleWait;
    m_BaseRunSpeed = RoleDataManager::ROLE_WALKSPEED / 2;
    m_PrestigeData = 0;
    static_cast<PlayerNames&>(*this) = {};
    BeginStay();
}

// The server tells all of him anew. What scripts have put around his name stays.
void Player::ResetParam()
{
    Role::ResetParam();
    BeginStay();
}

void Player::BeginStay()
{
    DropStall();
    m_StallName.clear();
    m_InStall = false;
    m_RoleProperty.Property[role_stall] = 0;
    m_CurState = STATE_IDLE;
    m_CustomData.Clear();
    m_CustomLines.clear();
    m_PlayerTitleColor.clear();
    m_IsWarColor = false;
    m_LastUpdataFamilyWarColorTick = 0;
    m_JoinHit = {};
    m_ClientRushStateTick = 0;
    m_pAttObj = {};
}

void Player::OnDestroy()
{
    DropStall();
    Role::OnDestroy();
}

void Player::Update()
{
    if (m_ClientRushStateTick && Now() - m_ClientRushStateTick > kRushPatience) {
        m_ClientRushStateTick = 0;
        const ServerTile told = World().ToServer(GetServerPos());
        return OnMoveFaild(told.x, told.y, true);
    }
    Role::Update();
    UpdateState();
    if (const auto speed = uint32_t(m_RoleProperty.Property[role_attack_speed])) {
        m_CurAttackStillTick = m_BaseAttackStillTick < speed ? speed - m_BaseAttackStillTick : speed;
        if (m_BaseAttackStillTick >= speed)
            m_BaseAttackStillTick = 0;
    }
    if (HasBuff(kMoveBuff)) {
        DoDestoryBuff(kMoveBuff);
        m_MoveSkillUseTime = Now();
    }
    if (CloudMode::CloudUnRenderImages)
        return;
    PlayerUpdataNameColor();
    UpdateTeamColor();
    if (m_Stall)
        m_Stall->SetLook(Look());
}

void Player::SetName(std::string_view full)
{
    constexpr std::string_view kHeroOf = "的英雄)";
    const size_t open = full.find('('), close = full.find(')');
    if (open != full.npos) {
        if (const size_t end = full.find(kHeroOf, 1); end != full.npos && end > open)
            m_RoleProperty.master_name = full.substr(open + 1, end - open - 1);
        if (close != full.npos && close > open)
            m_FilterName = full.substr(open + 1, close - open - 1);
    }
    Role::SetName(full.substr(0, open));
}

void Player::SetCastleName(std::string_view castles)
{
    m_RoleProperty.castle_name = castles;
    PlayerNames::SetCastleName(castles);
}

void Player::UpdateAppearData(const CRoleProperty& record)
{
    m_RoleProperty = record;
    SetName(record.roleName);
    SetCastleName(record.castle_name);
    RefreshAvatarList();
}

void Player::OnAvatarPrepared()
{
    if (IsDead)
        m_DeadEnd = true; // it lies there already
    UpdateState();
}

bool Player::AllowSelectCorpse() const
{
    return RoleDataManager::Instance().SELECT_CORPSE_TYPE == 1;
}

bool Player::IsHightLightSpriteWhenSelected() const
{
    return !Managers::Role()->m_PlayerNoHighlight;
}

// ---- What he does

bool Player::SetCurStatus(RoleState state)
{
    if (state == STATE_DAMAGE && m_CurState == STATE_SKILL)
        return false;
    if (state == STATE_RUN || state == STATE_WALK)
        SetPlayerWalk(state == STATE_WALK);
    m_CurState = state;
    m_Pace = Busy;
    return true;
}

void Player::SetPlayerWalk(bool walks)
{
    if (!m_InAttackBackState)
        m_CurPlayerMoveSpeed = m_RoleProperty.MoveSpeed() * (walks ? 2 : 1) + RoleDataManager::OTHER_MOVE_DELAYTICK;
}

void Player::UpdateState()
{
    switch (m_CurState) {
    case STATE_IDLE:
        return IdleProc();
    case STATE_BATIDLE:
        return BattleIdleProc();
    case STATE_WALK:
        return WalkProc();
    case STATE_RUN:
        return RunProc();
    case STATE_GATHER:
        return Keep(AVATARACTION_GATHER);
    case STATE_ATTACK:
        return AttackProc();
    case STATE_DAMAGE:
        return DamageProc();
    case STATE_DIE:
        return DieProc();
    case STATE_SKILL:
        if (IsEndFrame()) {
            m_BattleIdleStartTime = Now();
            SetCurStatus(STATE_BATIDLE);
        }
        return;
    case STATE_RUSH:
        return RushProc();
    case STATE_BACK:
        return AttactBackProc();
    case STATE_FOLLOW:
        return FollowProc();
    case STATE_JOINHIT:
        return JoinHitPorc();
    default:
        return;
    }
}

bool Player::UseStandActionOnHourse() const
{
    const uint32_t id = m_RoleProperty.MountItemID;
    const ItemDB* const mount = id ? ItemDBMgr::Instance().Get(uint16_t(id)) : nullptr;
    return mount && mount->Type == item_type_equip && mount->SubType == kMount && mount->JuJuType == kOnFootMount;
}

ACTION Player::OnFootOr(ACTION onFoot, ACTION riding) const
{
    return RidesLoadedMount() && !UseStandActionOnHourse() ? riding : onFoot;
}

void Player::IdleProc()
{
    if (!IsBetweenSteps())
        Keep(OnFootOr(AVATARACTION_STAND, AVATARACTION_HORSESTAND));
}

void Player::WalkProc()
{
    if (RoleDataManager::Instance().ONLY_USEWALK)
        return RunProc();
    if (RidesLoadedMount())
        return Keep(OnFootOr(AVATARACTION_STAND, AVATARACTION_HORSEWALK));
    Keep(AVATARACTION_WALK);
}

void Player::RunProc()
{
    if (RidesLoadedMount())
        return Keep(OnFootOr(AVATARACTION_STAND, AVATARACTION_HORSERUN));
    Keep(AVATARACTION_RUN);
}

void Player::AttackProc()
{
    SetCurAction(RidesLoadedMount() ? AVATARACTION_HORSEPHYATT : AVATARACTION_PHYATT);
}

void Player::DamageProc()
{
    const ACTION action = OnFootOr(AVATARACTION_DAMAGE, AVATARACTION_HORSEDAMAGE);
    if (m_CurAction != action)
        SetCurAction(action);
    if (IsEndFrame() && !BackToServerPos())
        SetCurStatus(STATE_IDLE);
}

void Player::DieProc()
{
    if (IsAvatarLoading())
        return;
    const ACTION action = OnFootOr(AVATARACTION_DIE, AVATARACTION_HORSEDIE);
    if (m_DeadEnd && IsDrawn() && !IsPlayingAnim(action)) {
        m_CurAction = action;
        if (PlayAnimation(action, 1, 1))
            m_DeadEnd = false;
    } else if (m_CurAction != action) {
        SetCurAction(action);
    }
}

// ---- Ways, as the server has them

void Player::OnMoveAckNtf(int32_t x, int32_t y, int32_t moveType, bool forHero)
{
    TakeServerPos(x, y, forHero);
    if (!World().Data())
        return SetPositionTile(x, y, true, true);
    const ::Tile tile = World().ToClient({x, y});
    if (m_InRushState)
        return DoPlayerRash(tile);
    if (m_InAttackBackState)
        return DoRoleBack(tile);
    DirectMoveTo(tile.x, tile.z, move_type(moveType));
    SetCurStatus(RoleDataManager::Instance().ONLY_USEWALK || m_CurrentMoveType == move_walk ? STATE_WALK : STATE_RUN);
}

void Player::OnMoveFaild(int32_t x, int32_t y, bool)
{
    StopMove(true);
    SetServerPos(x, y, false);
    ClearTakeGrid(false);
    TakeGrid(x, y, false);
}

void Player::DoPlayerRash(::Tile tile)
{
    StopMove(true);
    SetCurStatus(STATE_RUSH);
    if (tile != Tile)
        SetDir(Direction8::GetDirectionByOffset(tile - Tile));
    m_CurrentMoveType = move_rush;
    MoveTo(tile, move_rush);
}

void Player::RushProc()
{
    if (m_InRushState) {
        const bool isShift = m_ShiftMoveSpeed > 0;
        const ACTION action = OnFootOr(isShift ? AVATARACTION_SHIFTFOWARD : AVATARACTION_SKILL_03,
                                       isShift ? AVATARACTION_HORSESKILL_07 : AVATARACTION_HORSESKILL_03);
        if (m_CurAction != action) {
            SetCurAction(action);
            m_CurrentMoveType = move_rush;
        }
        return;
    }
    m_CurrentMoveType = RoleDataManager::Instance().ONLY_USEWALK ? move_walk : move_run;
    const ::Tile told = GetServerPos();
    if (told == Tile)
        SetCurStatus(STATE_IDLE);
    else
        SetPositionTile(told.x, told.z, true, false);
}

// ---- Blows of two

void Player::ReadyToJoinHit(int32_t skill, std::vector<uint64_t> targets, int32_t delay, ::Tile place)
{
    m_JoinHit = {skill, std::move(targets), Now(), delay, place};
    SetCurStatus(STATE_JOINHIT);
}

void Player::JoinHitPorc()
{
    if (Now() - m_JoinHit.startTick < uint32_t(m_JoinHit.delay))
        return Keep(AVATARACTION_STAND);
    SetCurStatus(STATE_IDLE);
    const JoinHit blow = std::exchange(m_JoinHit, {});
    const Role* const target = blow.targets.empty() ? nullptr : Managers::Role()->FindRole(blow.targets.front());
    const SkillDB* const skill = SkillDBMgr::Instance().Get(uint16_t(blow.skill));
    const ::Tile there = target ? target->Tile : blow.place;
    if (!skill || there == ::Tile::invalid)
        return;
    if ((!target || target->IsAlive()) && there != Tile)
        TurnDir(Direction8::GetDirectionByOffset(there - Tile));
    UseSkill(skill, target ? target->GetPosition() : World().TileToWorld(there), blow.targets);
    SetCurStatus(STATE_SKILL);
}

// ---- Stalls

void Player::StartToStall()
{
    SetCurStatus(STATE_STALL);
    if (m_Stall || !RoleAvatar()) // nobody sees him
        return;
    m_Stall = Node::Make<Avatar>("Stall", go());
    m_Stall->SetLayer(RoleAvatar()->layer());
    m_Stall->SetLocalPosition({0, 0.05f, 0});
    m_Stall->AddEvent(MODELOBJ_PREPARED, [this](const IArg&) {
        SitBehindStall();
        return false;
    });
    m_Stall->LoadModel(Gender() == gender_male ? RoleDataManager::StallModelID_M : RoleDataManager::StallModelID_W);
}

// Whose model shows him, too.
void Player::SitBehindStall()
{
    constexpr float kTowardsTheStreet = 225; // degrees
    SetYaw(kTowardsTheStreet, true);
    DropMount();
    RoleAvatar()->DestroyModel();
    SetStaticShadow(false);
    UpdateCollider();
}

void Player::DropStall()
{
    if (const NodeRef<Avatar> stall = std::exchange(m_Stall, nullptr))
        stall->Destroy(true);
}

void Player::SetInStallState(bool on)
{
    m_RoleProperty.Property[role_stall] = on;
    if (std::exchange(m_InStall, on) && !on) {
        DropStall();
        SetCurStatus(STATE_IDLE);
        RefreshAvatar();
    }
}

// ---- Hits

void Player::BeAttack(uint64_t attacker, int64_t hp, int64_t mp, int32_t type, int32_t)
{
    const bool mayFlinch = !m_InRushState && !m_InAttackBackState && IsOn(SHOWOTHARDMAGEACTION);
    ShowHit(attacker, hp, mp, type, mayFlinch);
    if (mayFlinch && mp < 0 && Managers::Role()->m_ShowMpHurt)
        SetCurStatus(STATE_DAMAGE);
}

void Player::PlayPlayerSound(RoleState state, uint64_t attacker, int32_t skill)
{
    if (state != STATE_DIE && state != STATE_DAMAGE)
        return;
    if (state == STATE_DAMAGE && RoleDataManager::IsRoleBePhyAttac(skill))
        RoleSounds::PlayItemSound(*this, RoleSounds::Hit, nullptr, attacker);
    std::string sound = AudioDefine::GetHintSound(Gender());
    if (sound.empty())
        sound = std::string(AudioDefine::ROLESOUND_USEWEAPON_CHAR_SOUNDPATH) +
                (Gender() == gender_female ? "nv" : "nan") + (state == STATE_DIE ? "_siwang" : "_shouji");
    PlaySound(sound);
}
