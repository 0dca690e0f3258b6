#include "game/player/player_commands.h"

#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/player/skill_links.h"
#include "game/roles/role_data_manager.h"
#include "game/scene/known_ways.h"
#include "game/session/game_status.h"
#include "game/settings/basic_setting.h"

#include <cmath>

using namespace around;
using namespace protocol;

namespace {

constexpr uint32_t kMoveInterval = 50, kAttackInterval = 10; // milliseconds between two pushes
constexpr int kFar = 2000, kNear = 50;                       // tiles that a search looks at

eDirection8 Turned(eDirection8 direction, int by)
{
    return eDirection8((int(direction) + by + 8) % 8);
}

} // namespace

// ---- One at a time

bool PlayerCommands::Take(int& priority)
{
    if (priority == 0)
        priority = ++m_CommandPriority;
    return IsCommandCanDo(priority);
}

void PlayerCommands::Begin(Command command)
{
    StopCommand();
    m_Command = command;
    UpdateCommand();
    m_Self.DestroyClickMoveEffect();
}

void PlayerCommands::StopCommand()
{
    End();
    m_Self.MoveToAction = eMoveToAction::None;
}

void PlayerCommands::StopMoveCommand()
{
    if (m_Command.kind == Command::Move)
        End();
}

void PlayerCommands::End()
{
    const bool wasAttack = IsAttacking();
    m_Command = {};
    if (wasAttack) {
        m_Self.EnableController();
        m_Self.ForgetCounterTarget();
    }
}

void PlayerCommands::UpdateCommand()
{
    if (m_Command.kind == Command::None || World().IsLoading() || m_Self.Spells.IsStiff())
        return;
    if (m_Self.IsDead || (!m_Command.isRunning && !Start()))
        return End();
    switch (m_Command.kind) {
    case Command::Move:
        return UpdateMove();
    case Command::AttackTarget:
        return UpdateAttackTarget();
    case Command::AttackTile:
        return UpdateAttackTile();
    case Command::None:
        return;
    }
}

bool PlayerCommands::Start()
{
    const SkillDB* const skill = Row(m_Command.skill);
    if (m_Command.kind == Command::AttackTarget) {
        if (!skill || m_Self.Costs.SkillForbidInCurMap(m_Command.skill))
            return false;
        m_Command.distance = skill->MaxCastDistance ? skill->MaxCastDistance : skill->ShapeParam1;
    } else if (m_Command.kind == Command::AttackTile && (!skill || (skill->NeedTargetClient && !skill->SelfRelease))) {
        return false;
    }
    m_Command.isRunning = true;
    return true;
}

// ---- Going somewhere

void PlayerCommands::PushMoveCommand(::Tile tile, int32_t distance, eMoveToAction action, uint64_t target, int priority)
{
    if (m_PushCommandTimer && Now() - *m_PushCommandTimer < kMoveInterval)
        return;
    m_PushCommandTimer = Now();
    if (m_Self.Spells.HasMoveEndSpell())
        return m_Self.StopMove(false);
    if (m_Self.IsMoving()) {
        if (tile == m_Self.MoveToEnd)
            return;
        m_Self.StopMove(false);
        m_Self.DestroyClickMoveEffect();
    }
    if (IsAttacking())
        End();
    if (m_Self.IsDead || !Take(priority))
        return;
    m_Self.m_TargetTile = tile;
    Command command;
    command.kind = Command::Move;
    command.priority = priority;
    command.tile = tile;
    command.distance = distance;
    command.action = action;
    command.target = target;
    Begin(command);
}

void PlayerCommands::UpdateMove()
{
    if (!m_Self.CanMove())
        return End();
    if (m_Self.GetCurStatus() == STATE_JOINHIT)
        return;
    if (m_Command.waits) {
        if (m_Self.IsMoving() || m_Self.IsStayMove() || m_Self.GetCurStatus() == STATE_SKILL)
            return;
        m_Command.waits = false;
        const Command go = m_Command; // it may end on the way
        m_Self.MoveTo(go.tile, m_Self.GetMoveType(), go.distance, go.action, go.target);
    }
    if (m_Command.kind == Command::Move && !m_Command.waits && !m_Self.IsMoving())
        End();
}

// ---- Striking someone

void PlayerCommands::PushAttackTargetCommand(uint16_t skill, uint64_t target, int priority)
{
    if (!Take(priority))
        return;
    if (m_PushCommandTimer && Now() - *m_PushCommandTimer < kAttackInterval)
        return m_Self.EnableController();
    m_PushCommandTimer = Now();
    Command command;
    command.kind = Command::AttackTarget;
    command.priority = priority;
    command.skill = skill ? skill : RoleDataManager::COMMON_ATTACK_SKILLID;
    command.target = target;
    Begin(command);
}

void PlayerCommands::UpdateAttackTarget()
{
    if (m_Self.m_CurrentMoveType == move_rush || m_Self.GetCurStatus() == STATE_JOINHIT)
        return;
    Role* const target = Roles().FindRole(m_Command.target);
    if (!target || target->IsItem() || !target->IsAlive() || !m_Self.Targets.CanAttackTarget(target))
        return End();
    const int priority = m_Command.priority;
    if (m_Self.Auto.AutoUseKaiTianSkill(target)) {
        m_Self.SetCurStatus(STATE_ATTACK);
        return;
    }
    if (m_Command.priority != priority || m_Self.Auto.CheckSmartCiSha(*target))
        return;

    const ::Tile there = target->GetServerPos();
    if (m_Self.IsMoving()) {
        if (there == m_Command.targetTile || m_Self.GetCurGridPos() == m_Command.ownTile)
            return;
        const int left = m_Self.Tile.Distance(there);
        if (left > 0 && left <= m_Command.distance)
            m_Self.StopMove(false); // it has come to him: there is no way left to look for
        else
            MoveToTarget(*target, m_Command.distance);
        return;
    }
    const bool isBlow = m_Command.skill == RoleDataManager::COMMON_ATTACK_SKILLID;
    if (isBlow)
        m_Command.distance = m_Self.GetBlowReach(target);
    const int distance = m_Self.Tile.Distance(there), reach = m_Command.distance;
    if (distance == 0 || (reach != 0 && distance > reach))
        return MoveToTarget(*target, reach);
    if (!m_Self.Reach.InAttacLength(target, reach))
        return;
    if (!isBlow) {
        if (m_Self.GetCurStatus() != STATE_SKILL)
            m_Self.Spells.UseSkill(m_Command.skill, false, target);
    } else if (m_Self.GetCurStatus() != STATE_ATTACK) {
        m_Self.SetCurStatus(STATE_ATTACK);
        m_Self.Attack(target);
    }
}

void PlayerCommands::MoveToTarget(Role& target, int32_t distance)
{
    const uint32_t interval = RoleDataManager::Instance().AttackTargetChaseInterval;
    if (interval != 0) {
        if (m_Command.chaseTimer && Now() - *m_Command.chaseTimer < interval)
            return;
        m_Command.chaseTimer = Now();
    }
    const ::Tile here = m_Self.GetCurGridPos(), there = target.GetServerPos();
    m_Command.ownTile = here;
    m_Command.targetTile = there;
    if (m_Self.Auto.IsAutoAttac() && !KnownWays::Instance().Exists(here, there, kFar)) {
        m_Self.StopMove(false);
        return End();
    }
    if (!m_Self.CanMove())
        return;
    if (const ::Tile beside = BesideRunner(target, there); beside != ::Tile::invalid) {
        m_Command.targetTile = beside;
        distance = 0;
    }
    m_Self.MoveTo(m_Command.targetTile, m_Self.GetMoveType(), distance, eMoveToAction::None, 0);
}

// Where to strike one who runs away two tiles ahead: before him, beside him or behind him. None for others.
::Tile PlayerCommands::BesideRunner(const Role& target, ::Tile there) const
{
    const ::Tile here = m_Self.GetCurGridPos(), way = there - here;
    if (!GameStatus::Instance().m_UseSmartChase || here.Distance(there) != 2)
        return ::Tile::invalid;
    const eDirection8 towards = Direction8::GetDirectionByOffset(way), facing = target.GetDir();
    const int turned = (int(facing) - int(towards) + 8) % 8;
    if (turned >= 3 && turned <= 5) // he looks at the player
        return ::Tile::invalid;
    const ::Tile flight = Direction8::GetDirectionOffset(facing);
    const ::Tile ahead = here + flight + flight;
    const ::Tile beside = here + Direction8::GetDirectionOffset(facing == towards ? Turned(towards, 1) : towards);
    const ::Tile behind = there + Direction8::GetDirectionOffset(Direction8::GetOppositeDirection(facing));
    const bool isAskew = std::abs(way.x) != std::abs(way.z) && way.x != 0 && way.z != 0;
    const bool thrusts = m_Self.Auto.m_SkillSwitch[CHISHA_INDEX];
    const ::Tile chosen = thrusts && IsOn(GEWEICISHA) ? behind : isAskew ? ahead : beside;
    return !World().IsForbid(chosen) && KnownWays::Instance().Exists(here, chosen, kNear) ? chosen : ::Tile::invalid;
}

// ---- Waiting for a place

void PlayerCommands::PushAttackTileCommand(uint16_t skill, int count, int priority)
{
    if (!Take(priority))
        return;
    Command command;
    command.kind = Command::AttackTile;
    command.priority = priority;
    command.skill = skill;
    command.count = count;
    Begin(command);
}

void PlayerCommands::UpdateAttackTile()
{
    const SkillDB* const skill = Row(m_Command.skill);
    if (m_Self.IsMoving() || !skill)
        return;
    const ::Tile place = Managers::Scene()->MouseOnTile();
    const bool isInReach =
        skill->SelfRelease || skill->MaxCastDistance == 0 || skill->MaxCastDistance >= m_Self.Tile.Distance(place);
    if (isInReach && m_Command.count > 0 && --m_Command.count == 0)
        End();
}
