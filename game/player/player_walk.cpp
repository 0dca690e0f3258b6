// How the player's own role walks: by the stick, by taps, and by whatever sends it somewhere.
#include "game/player/player_self.h"

#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/main_camera.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/util/controller_mgr.h"

#include "engine/core/clock.h"

#include <cmath>

using namespace protocol;

namespace {

constexpr uint32_t kRefusal = 1000;       // milliseconds that a refused step keeps him from walking
constexpr double kStickInterval = 0.05;   // seconds
constexpr uint32_t kCommandInterval = 50; // milliseconds

eDirection8 Turned(eDirection8 direction, int by)
{
    return eDirection8((int(direction) + by + 8) % 8);
}

} // namespace

// ---- Frames

void PlayerSelf::Update()
{
    m_MoveRequests.Update(Now(), Pace());
    if (m_MoveRequests.HasWaitedTooLong(Now())) {
        StopAllAnimation();
        if (m_Moving)
            StopMove(false);
    }
    m_PlayerOverWeight = GetProperty(role_max_weight) < GetProperty(role_weight);
    ::Player::Update();

    const bool isSteered = ControllerMgr::Instance().IsActive() && !m_DisableControllerMove;
    if (isSteered && GetCurStatus() != STATE_SKILL)
        UpdateMovebyController();
    else if (!isSteered && m_ControllerMove)
        m_MoveCommand.reset();
    m_ControllerMove = isSteered;
    UpdateCommand();
    UpdateAttack();
    if (!CloudMode::CloudUnRenderImages && MainCamera::Current())
        MainCamera::Current()->SetGray(IsDead);
}

// ---- Whether he may

bool PlayerSelf::IsBusy() const
{
    const RoleState state = GetCurStatus();
    return (state == STATE_SKILL || state == STATE_ATTACK) && !IsEndFrame();
}

bool PlayerSelf::CanMove() const
{
    return IsAlive() && !(m_MoveFailedTick && Now() - *m_MoveFailedTick < kRefusal) && !GetInStallState() &&
           !(m_MoveSkillUseTime && Now() - m_MoveSkillUseTime < kRefusal) && (EnableRun() || m_EnableWalk) &&
           !m_InRushState && !m_InAttackBackState && !IsBusy();
}

bool PlayerSelf::CanTurn() const
{
    return IsAlive() && !m_Moving && !GetInStallState() && !m_InRushState && !m_InAttackBackState && !IsBusy() &&
           m_EnableTurnDir;
}

bool PlayerSelf::EnableRun() const
{
    return !RoleDataManager::Instance().ONLY_USEWALK && ::Player::EnableRun();
}

void PlayerSelf::SetPlayerWalk(bool)
{
    if (!m_InAttackBackState)
        m_CurPlayerMoveSpeed =
            int32_t(GetProperty(role_move_speed)) * 2; // a run covers two tiles in the time of a step
}

void PlayerSelf::Turn(eDirection8 direction)
{
    TurnReq request;
    request.dir = u8(direction);
    SendPkg(request);
    TurnDir(direction);
}

// ---- Where to

void PlayerSelf::PushMoveCommand(::Tile tile, int32_t distance, eMoveToAction action, uint64_t target)
{
    if (IsDead || (m_PushCommandTimer && Now() - *m_PushCommandTimer < kCommandInterval))
        return;
    m_PushCommandTimer = Now();
    m_AttackTarget = false;
    if (m_Moving) {
        if (tile == MoveToEnd)
            return;
        StopMove(false);
    }
    m_MoveCommand = {tile, distance, action, target};
    m_TargetTile = tile;
    UpdateCommand();
}

void PlayerSelf::StopCommand()
{
    m_MoveCommand.reset();
    m_AttackTarget = false;
    MoveToAction = eMoveToAction::None;
}

void PlayerSelf::UpdateCommand()
{
    if (!m_MoveCommand || World().IsLoading())
        return;
    if (!CanMove()) {
        m_MoveCommand.reset();
    } else if (!m_MoveCommand->waits) {
        if (!m_Moving)
            m_MoveCommand.reset();
    } else if (!m_Moving) {
        m_MoveCommand->waits = false;
        const MoveCommand command = *m_MoveCommand; // it may end on the way
        MoveTo(command.tile, EnableRun() ? move_run : move_walk, command.distance, command.action, command.target);
    }
}

// The way of the stick, else a little to one side or the other.
void PlayerSelf::UpdateMovebyController()
{
    const ControllerMgr& stick = ControllerMgr::Instance();
    const double now = engine::Clock::GameTime();
    if (!CanMove() || now - m_LastControllerTime < kStickInterval)
        return;
    const eDirection8 ahead = Direction8::GetDirectionByOffset(stick.Dir().x, stick.Dir().y);
    const int steps = stick.GetMoveScale();
    for (const int aside : {0, -1, 1}) {
        const ::Tile way = Direction8::GetDirectionOffset(Turned(ahead, aside)), near = Tile + way;
        ::Tile goal = near;
        for (int i = 1; i < steps; ++i)
            goal = goal + way;
        if (World().IsForbid(near))
            continue;
        if (World().IsForbid(goal)) {
            if (aside != 0)
                continue;
            goal = near; // one step of the two
        }
        if (!m_Moving)
            StopCommand();
        if (m_Moving && goal == m_TargetTile)
            return;
        m_LastControllerTime = now;
        return PushMoveCommand(goal);
    }
    StopMove(false);
}

void PlayerSelf::MoveTo(::Tile tile, move_type moveType, int32_t distance, eMoveToAction action, uint64_t target)
{
    if (tile == Tile && action != eMoveToAction::None) { // he is there
        MoveToAction = action;
        MoveToTarget = target;
        return OnArrive();
    }
    ::Player::MoveTo(tile, moveType, distance, action, target);
}

void PlayerSelf::StopMove(bool immediate)
{
    ::Player::StopMove(immediate);
    if (immediate) {
        m_CurMovePathTile = ::Tile::invalid;
        ClearMoveReqList();
    }
}

void PlayerSelf::OnNoWay(::Tile, move_type moveType)
{
    if (moveType != move_rush)
        StopCommand();
    SetCurStatus(STATE_IDLE);
}

void PlayerSelf::OnArrive()
{
    ::Player::OnArrive();
    m_RunStartIndex = -1;
    const eMoveToAction action = std::exchange(MoveToAction, eMoveToAction::None);
    if (action == eMoveToAction::Talk || action == eMoveToAction::PathfindToTalk) {
        if (Role* const person = Managers::Role()->FindRole(MoveToTarget))
            SelectNPC(*person);
    } else if (action == eMoveToAction::DigMine) {
        SetCurStatus(STATE_DIGMINE);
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
    return m_CurrentMoveType != move_rush && m_MoveRequests.IsAhead();
}

// A run covers two tiles with one request, when they lie straight ahead.
void PlayerSelf::OnNextPathIndex()
{
    if (m_CurrentMoveType == move_rush)
        return;
    if (m_RunStartIndex != -1 && m_RunStartIndex != MovePathIndex)
        return; // the second tile of a run
    m_RunStartIndex = -1;
    const ::Tile next = MovePath[size_t(MovePathIndex)];
    const bool hasMore = size_t(MovePathIndex) + 1 < MovePath.size();
    const ::Tile second = hasMore ? MovePath[size_t(MovePathIndex) + 1] : next;
    const bool runs = hasMore && EnableRun() && TestRunTo(next, second);
    m_CurrentMoveType = runs ? move_run : move_walk;
    if (!m_InRushState && !m_InAttackBackState && GetCurStatus() != STATE_FOLLOW)
        SetCurStatus(runs ? STATE_RUN : STATE_WALK);
    if (runs)
        m_RunStartIndex = MovePathIndex + 2;
    SendMoveReqToServer(second, !runs);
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

void PlayerSelf::OnMoveAck(int32_t x, int32_t y, uint32_t idx, bool accepted)
{
    m_MoveRequests.OnMoveAck(Now(), idx, accepted);
    OnMoveAckNtf(x, y, move_run, false);
    if (World().IsLoading())
        return SetPositionTile(x, y, true, true);
    if (World().ToClient({x, y}) == m_CurMovePathTile)
        m_CurMovePathTile = ::Tile::invalid;
    if (!accepted)
        OnMoveFaild(x, y);
}

// Where the server has him. His body is ahead of it.
void PlayerSelf::OnMoveAckNtf(int32_t x, int32_t y, int32_t, bool forHero)
{
    ClearTakeGrid(forHero);
    SetServerPos(x, y, false);
    if (IsAlive())
        TakeGrid(x, y, forHero);
}

void PlayerSelf::OnMoveFaild(int32_t x, int32_t y)
{
    OnMoveAckNtf(x, y, move_run, false);
    m_MoveFailedTick = Now();
    SetCurStatus(STATE_IDLE);
    m_MoveRequests.Reset();
    m_CurMovePathTile = ::Tile::invalid;
    StopCommand();
    SetPositionTile(x, y, true, true);
}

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
}

// ---- Taps

void PlayerSelf::Tap(Role* role, ::Tile tile)
{
    if (role && role != this) {
        const bool isChosen = Managers::Role()->GetCurSelect() == role;
        Managers::Role()->SetCurSelect(role);
        if (!role->IsNpc() && !role->m_IsSelectTalk) {
            if (isChosen && RoleDataManager::Instance().canAttackTargetInCurrentMode(role))
                PushAttackTargetCommand(*role);
            return;
        }
        if (uint32_t(role->Tile.Distance(Tile)) < GameStatus::Instance().m_NPCTalkDistance) {
            StopMove(false);
            StopCommand();
            return SelectNPC(*role);
        }
        return PushMoveCommand(role->Tile, 1, eMoveToAction::PathfindToTalk, role->DBID);
    }
    if (tile != ::Tile::invalid && tile != Tile && !World().IsForbid(tile) && RoleDataManager::ClickGroundCanMove())
        PushMoveCommand(tile);
}
