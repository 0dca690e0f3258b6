// How the player's own role strikes: it runs to its target, turns to it, and swings as fast as its weapon lets it.
#include "game/player/player_self.h"

#include "game/data/skill_tables.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"

using namespace protocol;

void PlayerSelf::PushAttackTargetCommand(Role& target)
{
    StopCommand();
    SetAttacObj(&target);
    m_AttackTarget = true;
    m_LastTargetTile = ::Tile::invalid;
    UpdateAttack();
}

void PlayerSelf::ClearAttacObj()
{
    ::Player::ClearAttacObj();
    m_AttackTarget = false;
}

void PlayerSelf::UpdateAttack()
{
    if (!m_AttackTarget || World().IsLoading())
        return;
    Role* const target = GetAttacRole();
    if (!RoleDataManager::Instance().canAttackTargetInCurrentMode(target)) {
        ClearAttacObj();
        if (GetCurStatus() == STATE_ATTACK)
            SetCurStatus(STATE_BATIDLE);
        return;
    }
    const ::Tile there = target->GetServerPos();
    if (m_Moving) {
        if (there != m_LastTargetTile)
            StopMove(false); // the next way leads where it is now
        return;
    }
    if (Tile.Distance(there) == 1) {
        if (GetCurStatus() != STATE_ATTACK)
            SetCurStatus(STATE_ATTACK);
    } else if (CanMove()) {
        m_LastTargetTile = there;
        MoveTo(there, EnableRun() ? move_run : move_walk, 1, eMoveToAction::None, 0);
        if (!m_Moving) // nobody gets there
            ClearAttacObj();
    }
}

void PlayerSelf::AttackProc()
{
    if (m_Moving || m_InRushState || !m_MoveRequests.ServerAckSucess())
        return;
    Role* const target = GetAttacRole();
    if (!m_EnableAttack || !target || !target->IsAlive() || Tile.Distance(target->GetServerPos()) != 1) {
        m_BattleIdleStartTime = Now();
        SetCurStatus(m_EnableAttack ? STATE_BATIDLE : STATE_IDLE);
        return;
    }
    if (!m_EndAttacTime || Now() - *m_EndAttacTime >= m_BaseAttackStillTick + m_CurAttackStillTick)
        Swing(*target);
    else if (IsEndFrame())
        Keep(RidesLoadedMount() ? AVATARACTION_HORSESTAND : AVATARACTION_ATTSTAND);
}

void PlayerSelf::Swing(Role& target)
{
    const ::Tile there = target.GetServerPos();
    if (const eDirection8 facing = Direction8::GetDirectionByOffset(there - Tile); facing != GetDir())
        Turn(facing);
    const SkillDB* const blow = SkillDBMgr::Instance().Get(RoleDataManager::COMMON_ATTACK_SKILLID);
    if (!blow)
        return;
    m_EndAttacTime = Now();
    UseSkill(blow, target.GetPosition(), {target.DBID});
    const ServerTile told = World().ToServer(there);
    SpellGrid request;
    request.id = RoleDataManager::COMMON_ATTACK_SKILLID;
    request.target_x = u16(told.x);
    request.target_y = u16(told.y);
    request.ref_target = target.DBID;
    request.idx = u16(Now());
    m_MoveRequests.Add(Now(), request, Pace());
}
