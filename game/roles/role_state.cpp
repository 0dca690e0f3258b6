// What roles do: their states and actions, and dying.
#include "game/roles/role.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/skills/skill_player.h"
#include "game/util/guid_utility.h"
#include "game/util/layer_util.h"

#include <algorithm>

using namespace protocol;

// ---- States

bool Role::SetCurStatus(RoleState state)
{
    if (m_MorphID) {
        if (state != STATE_DIE && state != STATE_RUSH && state != STATE_BACK)
            return false;
        SetModel(std::exchange(m_MorphID, 0));
    } else if (m_CurState == STATE_DIE && (state == STATE_WALK || state == STATE_RUN || state == STATE_GATHER ||
                                           state == STATE_ATTACK || state == STATE_DAMAGE)) {
        return false;
    }
    m_CurState = state;
    m_Pace = Busy;
    return true;
}

void Role::SetCurAction(ACTION action)
{
    if (CloudMode::CloudUnRenderImages) {
        m_CurAction = action;
        return;
    }
    if (IsAvatarLoading() || action == m_CurAction || (action == AVATARACTION_DAMAGE && IsPlayerSelf()))
        return;
    const bool isBusy = m_CurAction == AVATARACTION_DAMAGE || m_CurAction == AVATARACTION_PHYATT;
    if (isBusy && action != AVATARACTION_DIE && !IsEndFrame())
        return;
    m_CurAction = action;
    const bool rushes = m_InRushState && (action == AVATARACTION_SKILL_03 || action == AVATARACTION_HORSESKILL_03);
    if (rushes)
        PlayAnimation(action, GameStatus::Instance().m_RushActionRate, 0, eAniamtionWrapMode::Loop);
    else
        PlayAnimation(action);
}

bool Role::IsEndFrame() const
{
    if (!m_RoleAvatar)
        return true;
    if (!SkillPlayers().empty())
        return std::ranges::all_of(SkillPlayers(), [](const auto& skill) { return skill->IsAnimationEnd(); });
    return m_CurState == STATE_SKILL || m_CurState == STATE_ATTACK || !IsPlayingAnim(m_CurAction);
}

bool Role::RidesLoadedMount() const
{
    return RoleOnHorse() && m_MountAvatar && m_MountAvatar->IsDone();
}

void Role::Keep(ACTION action, float speed)
{
    if (m_CurAction != action)
        SetCurAction(action);
    if (!CloudMode::CloudUnRenderImages && !IsPlayingAnim(action))
        PlayAnimation(action, speed);
}

void Role::BattleIdleProc()
{
    if (RidesLoadedMount()) {
        SetCurStatus(STATE_IDLE);
        return;
    }
    if (m_CurAction != AVATARACTION_ATTSTAND)
        m_BattleIdleStartTime = Now();
    Keep(AVATARACTION_ATTSTAND);
    if (Now() - m_BattleIdleStartTime > m_BattleIdleTime)
        SetCurStatus(STATE_IDLE);
}

void Role::SkillProc()
{
    if (BackToServerPos() || !IsEndFrame())
        return;
    m_BattleIdleStartTime = Now();
    SetCurStatus(m_ModelRoleType == type_player ? STATE_BATIDLE : STATE_IDLE);
}

void Role::Morph(uint32_t model)
{
    if (IsDead || !m_NeedMorph)
        return SetModel(model);
    if (model == 0) {
        m_MorphID = 0;
        SetCurStatus(STATE_IDLE);
    } else if (IsMonster() && model != m_AvatarPartList[AVATAR_BODY]) {
        PlayAnimation(AVATARACTION_MORPH);
        SetCurStatus(STATE_MORPH);
        m_MorphID = model;
    } else if (IsMonster() && m_MorphID) {
        StopAllAnimation();
        m_MorphID = 0;
        SetCurStatus(STATE_IDLE);
    }
}

void Role::MorphProc()
{
    if (IsAvatarLoading() || (m_RoleAvatar && m_RoleAvatar->IsDone() && IsPlayingAnim(AVATARACTION_MORPH)))
        return;
    if (m_MorphID)
        SetModel(std::exchange(m_MorphID, 0));
    else
        SetCurStatus(STATE_IDLE);
}

void Role::AttactBackProc()
{
    const ACTION action = RoleOnHorse() ? AVATARACTION_HORSEREPEL : AVATARACTION_REPEL;
    if (!CloudMode::CloudUnRenderImages && !IsPlayingAnim(action))
        PlayAnimation(action);
    if (m_InAttackBackState) {
        m_CurrentMoveType = move_rush;
    } else if (!m_Moving) {
        if (GetServerPos() != Tile)
            BackToServerPos();
        SetCurStatus(STATE_IDLE);
    }
}

void Role::SetRushState()
{
    if (IsAlive()) {
        m_EnableRun = m_EnableWalk = m_EnableAttack = false;
        m_InRushState = true;
    }
}

// ---- Ways of others

void Role::SetFollowPlayerID(uint64_t role, bool abortOnFail)
{
    if (GameStatus::Instance().m_DisableClientFollow)
        return;
    m_FollowRoleID = role;
    m_AbortFollowOnFail = abortOnFail;
    if (!GUIDUtility::IS_ROLE_GUID(role) && !GUIDUtility::IS_DUMMY_GUID(role))
        m_FollowRoleID = 0;
    else if (Managers::Role()->FindRole(role))
        SetCurStatus(STATE_FOLLOW);
}

void Role::FollowProc()
{
    const Role* const other = Managers::Role()->FindRole(m_FollowRoleID);
    if (!other) {
        SetCurStatus(STATE_IDLE);
        if (m_AbortFollowOnFail)
            m_FollowRoleID = 0;
        return;
    }
    const ::Tile goal = other->GetCurGridPos();
    if (goal.Distance(Tile) >= 2)
        return MoveTo(goal, move_run, 1);
    if (m_Moving)
        StopMove(false);
    else
        SetCurAction(AVATARACTION_STAND);
}

void Role::OnRideHorseNtf(bool riding)
{
    m_OnHorse = riding;
    m_RideHorseChange = true;
    RefreshHeight();
    if (riding && m_CurState == STATE_DIGMINE)
        SetCurStatus(STATE_IDLE);
}

bool Role::EnableRun() const
{
    const GameStatus& status = GameStatus::Instance();
    return m_EnableRun && (!m_PlayerOverWeight || status.m_CanRunWhenOverWeight) &&
           m_RoleProperty.Property[role_hp] >= status.m_DisableRunHP;
}

void Role::SetRunSpeed(int32_t speed)
{
    m_RoleProperty.Property[role_move_speed] = m_BaseRunSpeed ? speed : 0;
    m_Speed = m_SpeedExtra + float(m_RoleProperty.Property[role_move_speed]);
}

// ---- Death

void Role::SetDeadState(bool dead)
{
    IsDead = dead;
    m_Pace = Busy;
    UpdateCollider();
    SetStaticShadow(NeedShowStaticShadow());
    if (dead)
        SetSelected(false);
    if (!m_RoleAvatar)
        return;
    m_RoleAvatar->SetLayer(int(dead                          ? eLayer::Corpse
                               : IsPlayerSelf()              ? eLayer::PlayerSelf
                               : IsPlayer()                  ? eLayer::Player
                               : IsItem() || IsMagicWeapon() ? eLayer::Default
                                                             : eLayer::Role));
    if (!dead)
        m_RoleAvatar->animationCtrl.StopAnimation(AVATARACTION_DIE);
}

void Role::Die()
{
    SetDeadState(true);
    SetCurStatus(STATE_DIE);
    SetCurAction(AVATARACTION_DIE);
    m_Moving = false;
    if (m_RoleAvatar)
        m_RoleAvatar->DisableRim();
    ClearSkillEffect();
    m_DeadEnd = !GetShowAvater();
}

void Role::SetRoleAlive(bool alive)
{
    SetDeadState(!alive);
    if (alive) {
        m_StartDieTime = 0;
        m_ShowHeadInfo = true;
        return;
    }
    PlayAnimation(AVATARACTION_DIE, 1, 1); // it has been lying there
    m_DeadEnd |= !GetShowAvater();
}

void Role::OnRoleRelive()
{
    m_DeadEnd = false;
    m_ShowHeadInfo = true;
}
