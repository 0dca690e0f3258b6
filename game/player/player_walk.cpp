// How the player's own role walks: by the stick, by taps, and by whatever sends it somewhere.
#include "game/lua/game_gui_data_bridge.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/map_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/session/game_status.h"
#include "game/stores/auto_quest.h"
#include "game/util/controller_mgr.h"

#include "engine/core/clock.h"

#include <algorithm>
#include <cmath>

using namespace protocol;

namespace {

constexpr uint32_t kRefusal = 1000;     // milliseconds that a refused step keeps him from walking
constexpr double kStickInterval = 0.05; // seconds
constexpr int kAside[] = {0, -1, 1};    // ahead, else a little to one side or the other

eDirection8 Turned(eDirection8 direction, int by)
{
    return eDirection8((int(direction) + by + 8) % 8);
}

} // namespace

// ---- Whether he may

bool PlayerSelf::IsBusy() const
{
    const RoleState state = GetCurStatus();
    return (state == STATE_SKILL || state == STATE_ATTACK) && !IsEndFrame();
}

bool PlayerSelf::IsArounded() const
{
    for (int z = -1; z <= 1; ++z)
        for (int x = -1; x <= 1; ++x)
            if (World().IsNotForbid(m_ServerPos + ::Tile{x, z}))
                return false;
    return true;
}

bool PlayerSelf::CanMove() const
{
    return IsAlive() && !(m_MoveFailedTick && Now() - *m_MoveFailedTick < m_MoveRefusal) && !GetInStallState() &&
           !Spells.IsReadyToSpell() && !(m_MoveSkillUseTime && Now() - m_MoveSkillUseTime < kRefusal) &&
           !Spells.IsWaitRush() && (EnableRun() || m_EnableWalk) && !Spells.IsStiff() && !m_InRushState &&
           !m_InAttackBackState && !IsBusy() && !IsArounded();
}

bool PlayerSelf::CanTurn() const
{
    return IsAlive() && !m_Moving && !GetInStallState() && !Spells.IsReadyToSpell() && !Spells.IsWaitRush() &&
           !(m_MoveSkillUseTime && Now() - m_MoveSkillUseTime < kRefusal) && !Spells.HasRushedWithin(kRefusal) &&
           !Spells.IsStiff() && !m_InRushState && !m_InAttackBackState && !IsBusy() && m_EnableTurnDir;
}

bool PlayerSelf::EnableRun() const
{
    return !RoleDataManager::Instance().ONLY_USEWALK && ::Player::EnableRun();
}

void PlayerSelf::SetPlayerWalk(bool)
{
    constexpr int kDetached = 50; // milliseconds more when the pace counts from the answers
    if (!m_InAttackBackState)     // a run covers two tiles in the time of a step
        m_CurPlayerMoveSpeed = m_RoleProperty.MoveSpeed() * 2 + (m_MoveRequests.IsDetached() ? kDetached : 0);
}

void PlayerSelf::Turn(eDirection8 direction)
{
    TurnReq request;
    request.dir = u8(direction);
    SendPkg(request);
    TurnDir(direction);
}

void PlayerSelf::TurnDirToAttacObj(const Aim& target)
{
    if (!target || !target.IsAlive() || !m_EnableTurnDir)
        return;
    const ::Tile way = (GameStatus::Instance().m_UseSmartChase ? target.ServerPos() : target.Where()) - RoleStep::Tile;
    if (way == ::Tile::zero)
        return;
    if (const eDirection8 direction = Direction8::GetDirectionByOffset(way); direction != GetDir())
        Turn(direction);
}

// ---- Where to

bool PlayerSelf::IsBlocked(::Tile from, eDirection8 direction, int steps) const
{
    const ::Tile way = Direction8::GetDirectionOffset(direction);
    for (int i = 0; i < steps; ++i)
        if (World().IsForbid(from = from + way))
            return true;
    return false;
}

void PlayerSelf::GoTo(::Tile tile)
{
    if (!m_Moving) {
        Commands.StopCommand();
    } else if (HasAutoMove()) {
        StopMove(false);
        ClearAutoMoveData();
    }
    if (tile != m_TargetTile || !m_Moving)
        Commands.PushMoveCommand(tile);
}

void PlayerSelf::UpdateMovebyController()
{
    const ControllerMgr& stick = ControllerMgr::Instance();
    const double now = engine::Clock::GameTime();
    if (!CanMove()) {
        m_CancelAttakProc = GetCurStatus() == STATE_ATTACK; // he leaves the fight with the end of this blow
        return;
    }
    if (now - m_LastControllerTime < kStickInterval)
        return;
    const eDirection8 ahead = Direction8::GetDirectionByOffset(stick.Dir().x, stick.Dir().y);
    int steps = stick.GetMoveScale();
    if (IsBlocked(RoleStep::Tile, ahead, steps) && !IsBlocked(RoleStep::Tile, ahead, 1))
        steps = 1; // one of the two
    for (const int aside : kAside) {
        const eDirection8 direction = Turned(ahead, aside);
        if (IsBlocked(RoleStep::Tile, direction, steps))
            continue;
        const ::Tile way = Direction8::GetDirectionOffset(direction);
        m_LastControllerTime = now;
        return GoTo(RoleStep::Tile + ::Tile{way.x * steps, way.z * steps});
    }
    StopMove(false);
}

void PlayerSelf::MoveToTile(::Tile tile, bool run)
{
    const ::Tile here = GetCurGridPos();
    if (m_Moving || tile == here)
        return;
    const eDirection8 ahead = Direction8::GetDirectionByOffset(tile - RoleStep::Tile);
    if (run && (tile.Distance(RoleStep::Tile) < 2 || IsArounded()) && CanTurn()) {
        Commands.StopCommand();
        return Turn(ahead);
    }
    if (!CanMove())
        return;
    int steps = run ? 2 : 1;
    if (IsBlocked(here, ahead, steps) && !IsBlocked(here, ahead, 1))
        steps = 1;
    const ::Tile near = here + Direction8::GetDirectionOffset(ahead);
    if (!Settings.m_SmartMove && World().IsForbid(near) && !World().IsTerrainForbid(near)) { // someone stands there
        Commands.StopCommand();
        return Turn(ahead);
    }
    for (const int aside : kAside)
        if (const eDirection8 direction = Turned(ahead, aside); !IsBlocked(here, direction, steps)) {
            const ::Tile way = Direction8::GetDirectionOffset(direction);
            return GoTo(here + ::Tile{way.x * steps, way.z * steps});
        }
}

void PlayerSelf::MoveTo(::Tile tile, move_type moveType, int32_t distance, eMoveToAction action, uint64_t target)
{
    m_CancelAttakProc = false;
    if (IsPlayerSelf())
        Managers::Role()->ClearSelectTarget(); // others may be nearer from now on
    if (action != eMoveToAction::None && tile.Distance(RoleStep::Tile) <= distance) { // he is there
        MoveToAction = action;
        MoveToTarget = target;
        return OnArrive();
    }
    // Where he was stopped ahead of the server, he has taken steps that were never asked for: a way begins where he is
    // there.
    const ::Tile told = m_CurMovePathTile != ::Tile::invalid ? m_CurMovePathTile : GetServerPos();
    if (!m_Moving && moveType != move_rush && IsPlayerSelf() && !IsStayMove() && told != ::Tile::invalid &&
        told != RoleStep::Tile && told != tile)
        OnTileChanged(std::exchange(RoleStep::Tile, told));
    ::Player::MoveTo(tile, moveType, distance, action, target);
}

void PlayerSelf::StopMove(bool immediate)
{
    ::Player::StopMove(immediate);
    if (!immediate)
        return;
    Spells.CancelSkillMoveAttack();
    Spells.ForgetMoveEndSpell();
    m_CurMovePathTile = ::Tile::invalid;
    ClearMoveReqList();
}

void PlayerSelf::OnNoWay(::Tile, move_type moveType)
{
    if (moveType != move_rush)
        Commands.StopCommand();
    SetCurStatus(STATE_IDLE);
}

// ---- Where a way ends

bool PlayerSelf::IsSettled() const
{
    const ::Tile here = GetCurGridPos();
    return m_ServerPos == here && (m_CurMovePathTile == ::Tile::invalid || m_CurMovePathTile == here);
}

void PlayerSelf::StopHere()
{
    StopMove(true);
    const ::Tile before = std::exchange(RoleStep::Tile, GetCurGridPos());
    OnTileChanged(before);
}

void PlayerSelf::StrikeFromHere(int reach)
{
    StopHere();
    SetCurStatus(STATE_ATTACK);
    m_CurAttacLength = reach;
}

// Something may be worth stopping for before the way's end. True when he has stopped.
bool PlayerSelf::CheckStepEnd()
{
    if (Auto.CheckWarriorMoveSkill())
        return true;
    if (MovePathIndex < 2 || !IsSettled())
        return false;
    if (HasJoinHit()) {
        StopHere();
        SetCurStatus(STATE_JOINHIT);
        return true;
    }
    Role* const prey = Commands.IsAttacking() ? GetAttacRole() : nullptr;
    if (prey && Targets.CanAttackTarget(prey)) {
        const int charged = GetBlowReach(prey), distance = GetCurGridPos().Distance(prey->GetServerPos());
        if (distance == 1 || (charged > 1 && distance > 0 && distance <= charged)) {
            StrikeFromHere(charged);
            m_UseSkillDirect = true;
            return true;
        }
    }
    if (Spells.HasMoveEndSpell()) {
        Spells.UseMoveEndSpell();
        return true;
    }
    if (m_FollowRoleID != 0) {
        StopHere();
        SetCurStatus(STATE_FOLLOW);
        return true;
    }
    return false;
}

// True when he has something to do there that goes before the rest.
bool PlayerSelf::DOEndMove()
{
    if (HasJoinHit()) {
        SetCurStatus(STATE_JOINHIT);
        return true;
    }
    if (Spells.HasMoveEndSpell()) {
        Spells.UseMoveEndSpell();
        return true;
    }
    if (Spells.OnWalkEnds()) {
        Stand();
        return true;
    }
    // A way that something cut short goes on from here.
    const int farthest = MoveToAction != eMoveToAction::None ? 1 : 0; // he talks to people from the next tile
    const bool isGoal = HasAutoMove() ? RoleStep::Tile.Distance(m_AutoMovePos) <= farthest : farthest > 0;
    if (isGoal && !m_InRushState && !m_InAttackBackState && GetCurStatus() != STATE_DIGMINE) {
        EndAutoMove();
        if (GetCurStatus() != STATE_ATTACK)
            SetCurStatus(STATE_IDLE);
    }
    return false;
}

void PlayerSelf::OnArrive()
{
    ::Player::OnArrive();
    m_RunStartIndex = -1;
    if (HasAutoMove() && m_AutoMovePos == RoleStep::Tile)
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_AUTOMOVEEND);
    if (m_QuestAction.m_questID > 0 && !Auto.IsAutoAttac())
        AutoQuest::Instance().ChangeStatus(AutoQuest::ClickLeftTask);
    if (DOEndMove()) {
        if (HasAutoMove() && m_AutoMovePos == RoleStep::Tile)
            EndAutoMove(); // it has been told
        return;
    }
    const eMoveToAction action = std::exchange(MoveToAction, eMoveToAction::None);
    if (action == eMoveToAction::Talk || action == eMoveToAction::PathfindToTalk) {
        if (Role* const person = Managers::Role()->FindRole(MoveToTarget))
            SelectNPC(*person);
        else
            TalkByTemplateID(MoveToTarget);
    } else if (action == eMoveToAction::DigMine) {
        SetCurStatus(STATE_DIGMINE);
    } else if (!m_InRushState && !m_InAttackBackState) {
        Loot.TakeUsual();
    }
}

// ---- Steps

MoveRequests::Pace PlayerSelf::Pace() const
{
    return {uint32_t(std::max(m_CurPlayerMoveSpeed, 0)), m_CurAttackStillTick,
            uint32_t(GetProperty(role_attack_speed))};
}

bool PlayerSelf::IsStayMove() const
{
    // Stopped in the middle of a step, he learns from its answer where the next way begins. After a cut line he learns
    // it when he comes into view again.
    const bool isBetween = !m_Moving && m_CurMovePathTile == ::Tile::invalid && m_MoveRequests.MoveCount > 0;
    return m_CurrentMoveType != move_rush &&
           (isBetween || m_MoveRequests.IsAhead() || GameStatus::Instance().m_IsRefreshData);
}

// A run covers two tiles with one request, when they lie straight ahead.
void PlayerSelf::OnNextPathIndex()
{
    if (m_CurrentMoveType == move_rush || CheckStepEnd())
        return;
    if (m_RunStartIndex != -1 && m_RunStartIndex != MovePathIndex)
        return; // the second tile of a run
    m_RunStartIndex = -1;
    const ::Tile next = MovePath[size_t(MovePathIndex)];
    const bool hasMore = size_t(MovePathIndex) + 1 < MovePath.size();
    const ::Tile second = hasMore ? MovePath[size_t(MovePathIndex) + 1] : next;
    const bool runs = hasMore && EnableRun() && !RoleDataManager::Instance().ONLY_USEWALK && TestRunTo(next, second);
    m_CurrentMoveType = runs ? move_run : move_walk;
    const RoleState state = GetCurStatus();
    const bool keepsState =
        m_InRushState || m_InAttackBackState || state == STATE_ATTACK || state == STATE_SKILL || state == STATE_FOLLOW;
    if (keepsState)
        SetCurAction(runs || RoleDataManager::Instance().ONLY_USEWALK ? AVATARACTION_RUN : AVATARACTION_WALK);
    else
        SetCurStatus(runs ? STATE_RUN : STATE_WALK);
    if (runs)
        m_RunStartIndex = MovePathIndex + 2;
    SendMoveReqToServer(runs ? second : next, !runs);
}

bool PlayerSelf::TestRunTo(::Tile first, ::Tile second) const
{
    const bool isTold = m_CurMovePathTile != ::Tile::invalid;
    const ::Tile from = isTold ? m_CurMovePathTile : m_ServerPos;
    const int32_t distance = std::abs(second.x - from.x) + std::abs(second.z - from.z);
    if (distance % 2 != 0 && (isTold || distance >= 3))
        return false;
    return Direction8::GetDirectionByOffset(first - from) == Direction8::GetDirectionByOffset(second - first);
}

void PlayerSelf::SendMoveReqToServer(::Tile tile, bool walk)
{
    const ServerTile told = World().ToServer(tile);
    MoveReq request;
    request.type = !walk;
    request.dst_x = u16(told.x);
    request.dst_y = u16(told.y);
    request.idx = Now();
    m_MoveRequests.Add(Now(), request, Pace());
    m_CurMovePathTile = tile;
}

void PlayerSelf::SendPaced(const SpellGrid& blow)
{
    m_MoveRequests.Add(Now(), blow, Pace());
}

void PlayerSelf::OnMoveAck(int32_t x, int32_t y, uint32_t idx, bool accepted)
{
    m_MoveRequests.OnMoveAck(Now(), idx, accepted);
    OnMoveAckNtf(x, y, move_run, false);
    if (World().IsLoading())
        return SetPositionTile(x, y, true, true);
    if (World().ToClient({x, y}) == m_CurMovePathTile)
        m_CurMovePathTile = ::Tile::invalid;
    if (!accepted)
        OnMoveFaild(x, y, false);
}

void PlayerSelf::OnMoveAckNtf(int32_t x, int32_t y, int32_t moveType, bool forHero)
{
    if (m_InRushState || m_InAttackBackState)
        return ::Player::OnMoveAckNtf(x, y, moveType, forHero);
    ClearTakeGrid(forHero);
    if (IsAlive())
        TakeGrid(x, y, forHero);
    SetServerPos(x, y, false);
}

void PlayerSelf::OnMoveFaild(int32_t x, int32_t y, bool wasRush)
{
    ::Player::OnMoveFaild(x, y, wasRush);
    m_MoveFailedTick = Now();
    m_MoveRefusal = wasRush ? Managers::Role()->m_RushFailedTime : kRefusal;
    m_MoveRequests.Reset();
    m_RunStartIndex = -1;
    m_CurMovePathTile = ::Tile::invalid;
    Spells.CancelSkillMoveAttack();
    Commands.StopMoveCommand();
    SetPositionTile(x, y, true, true);
    const bool fightsOn = AttackObject() && Reach.InAttacLength(AttackObject(), Reach.GetAttackLength());
    SetCurStatus(fightsOn ? STATE_ATTACK : STATE_IDLE);
}

// ---- How it looks

void PlayerSelf::WalkProc()
{
    if (!m_EnableWalk) {
        StopMove(true);
        SetCurStatus(STATE_IDLE);
    } else if (m_Moving) {
        ::Player::WalkProc();
    } else {
        SetCurStatus(STATE_IDLE);
    }
    m_CurAttacLength = 1;
}

void PlayerSelf::RunProc()
{
    if (!EnableRun()) {
        ClearMoveReqList();
        StopMove(false);
        SetCurStatus(STATE_IDLE);
    } else if (m_Moving) {
        ::Player::RunProc();
    } else {
        SetCurStatus(STATE_IDLE);
    }
    m_CurAttacLength = 1;
}

void PlayerSelf::RushProc()
{
    const bool wasRushing = m_InRushState;
    ::Player::RushProc();
    if (!wasRushing && GetCurStatus() == STATE_IDLE)
        ProcessAutoMove();
}
