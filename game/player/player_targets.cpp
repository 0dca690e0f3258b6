#include "game/player/player_targets.h"

#include "game/data/creature_tables.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/roles/role_data_manager.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/util/controller_mgr.h"
#include "game/util/guid_utility.h"

#include "engine/core/clock.h"

#include <fmt/format.h>

#include <algorithm>

using namespace around;
using namespace protocol;

namespace {

uint64_t SavedCounterAttack()
{
    const GameBattleSettingData* const battle = GameSettingParse::Instance().GetGameBattleSettingData();
    return battle ? uint64_t(battle->m_CounterAttackID) : 0;
}

} // namespace

// ---- The locked one

void PlayerTargets::SetCurSelectRole(Role* role)
{
    if (role && (!role->CanSelect() || role == &m_Self))
        return;
    if (role && role != LockRole() && m_Self.Auto.IsAutoAttac())
        m_Self.Commands.StopCommand();
    m_SkillLockRole = role;
    if (RoleDataManager::Instance().SwitchObjectAutoAttack)
        Roles().SetCurSelect(role);
}

Role* PlayerTargets::LockRole() const
{
    Role* const role = m_SkillLockRole.Get();
    return role && role->IsAliveOrAllowSelectCorpse() ? role : nullptr;
}

uint64_t PlayerTargets::GetSelectRoleID() const
{
    for (const Role* const role :
         {m_SkillLockRole.Get(), m_Self.Spells.m_SkillAttacRole.Who(), m_Self.AttackObject().Who()})
        if (role && role != &m_Self)
            return (role->IsPlayer() || role->IsMonster()) && role->IsAliveOrAllowSelectCorpse() ? role->DBID : 0;
    return 0;
}

// ---- Who may be attacked

bool PlayerTargets::RoleAttacAble(const Role* role)
{
    if (!role || role->IsItem() || role->IsNpc())
        return false;
    if (!role->IsMonster())
        return role->IsPlayer() || role->IsPlayerHero();
    const MonsterDB* const kind = static_cast<const Monster*>(role)->GetMonsterDB();
    return !role->m_IsSelectTalk && !(kind && !kind->CanAtk) && role->IsAlive();
}

bool PlayerTargets::CanAttackTarget(const Role* role) const
{
    return role != &m_Self && RoleAttacAble(role);
}

bool PlayerTargets::CheckAttackablePlayer(const Role* role) const
{
    if (!role || !role->IsPlayer())
        return false;
    const bool isGrey = m_Self.Settings.m_CounterAttackGrayName && role->IsAlive() &&
                        m_Self.GetProperty(role_atk_mode) == atk_mode_pk && role->HasBuff(Player::GRAYNAME_BUFFID);
    return isGrey || Roles().IsAttackablePlayer(static_cast<const Player&>(*role));
}

// ---- The common blow

uint16_t PlayerTargets::GetCommonAttackSkillId() const
{
    return m_ForbidAttackRoleId != 0 && m_Self.Job() == m_ForbidAttackRoleId ? uint16_t(m_SkillidToReplaceAttac)
                                                                             : RoleDataManager::COMMON_ATTACK_SKILLID;
}

void PlayerTargets::SetForbidAttackRoleIdSkillId(int job, int skill)
{
    m_ForbidAttackRoleId = job;
    m_SkillidToReplaceAttac = skill;
}

std::string PlayerTargets::GetForbidAttackRoleIdSkillId() const
{
    return fmt::format("{},{}", m_ForbidAttackRoleId, m_SkillidToReplaceAttac);
}

void PlayerTargets::UseCommonAttack(uint16_t skill)
{
    constexpr uint32_t kInterval = 50; // milliseconds
    const Aim target = m_Self.AttackObject();
    if (!m_Self.IsAlive() || m_Self.Spells.IsReadyToSpell() || !target || target.Who() == &m_Self ||
        m_Self.GetInStallState())
        return;
    if (m_Self.GetCurStatus() == STATE_DIGMINE)
        m_Self.SetCurStatus(STATE_IDLE);
    m_Self.m_CurAttacLength = 1;
    m_Self.CancelAttack(false); // he stays, whatever he had begun before
    if (ControllerMgr::Instance().IsActive()) {
        if (target.IsGround() || !m_Self.Reach.InAttacLength(target, 2))
            return;
        m_Self.DisableController();
    }
    if (m_CommonAttackTimer && Now() - *m_CommonAttackTimer < kInterval)
        return;
    if (!m_Self.Commands.IsAttacking())
        m_Self.m_UseSkillDirect = true;
    if (target.IsGround()) {
        if (m_Self.IsMoving()) {
            m_Self.Commands.StopCommand();
            m_Self.StopMove(false);
        }
        m_Self.SetCurStatus(STATE_ATTACK);
    } else {
        m_Self.ClearAutoMoveData();
        m_Self.Commands.PushAttackTargetCommand(skill ? skill : GetCommonAttackSkillId(), target.Id());
    }
    m_CommonAttackTimer = Now();
}

void PlayerTargets::MouseAttack(Role& role)
{
    if (!m_Self.IsAlive())
        return;
    if (LockRole() == &role && RoleDataManager::Instance().canAttackTargetInCurrentMode(&role)) {
        m_Self.Attack(&role);
        return UseCommonAttack();
    }
    SetCurSelectRole(&role);
    Roles().SetCurSelect(&role);
}

void PlayerTargets::AttackAfterSwitchObject(Role& role)
{
    if (!RoleDataManager::Instance().SwitchObjectAutoAttack)
        return;
    SetCurSelectRole(&role);
    m_Self.Attack(&role);
    if (!m_Self.Auto.IsAutoAttac())
        UseCommonAttack();
}

void PlayerTargets::ForceAttack()
{
    constexpr uint32_t kInterval = 50; // milliseconds
    if (m_ForcedAt && Now() - *m_ForcedAt < kInterval)
        return;
    m_SkillLockRole = {};
    m_Self.Attack(Aim::Ground(m_Self.FrontTile()));
    UseCommonAttack();
    m_ForceAttacClick = true;
    m_ForcedAt = Now();
}

// ---- Striking back

void PlayerTargets::CounterAttackProcess(uint64_t attacker)
{
    enum { AnyAttacker, OnlyPlayers };
    const int type = RoleDataManager::Instance().CounterAttackType;
    if (m_CounterAttackID == 0 || attacker == m_CounterAttackID || type < 0 ||
        (type == OnlyPlayers && !GUIDUtility::IS_CLIENT_PLAYER_GUID(attacker)))
        return;
    const Role* const prey = m_Self.AttackObject().Who();
    const bool fightsOn = m_Self.Commands.IsAttacking() && prey && !prey->IsDead;
    if (fightsOn && !(type == OnlyPlayers && prey->IsMonster()))
        return;
    Role* const role = Roles().FindRole(attacker);
    if (!role || !role->IsAlive())
        return;
    const bool asksMode = m_Self.Settings.m_CounterAttackCheckAttackMode && !role->IsMonster();
    if (!(asksMode ? CheckAttackablePlayer(role) : CanAttackTarget(role)))
        return;
    m_CounterAttackID = attacker;
    m_Self.Attack(role);
    SetCurSelectRole(role);
    UseCommonAttack(m_CounterAttackSkillLinkId ? m_Self.GetSkillIDByLinkID(m_CounterAttackSkillLinkId) : uint16_t(0));
}

void PlayerTargets::AddAttacker(const Role& role)
{
    const double now = engine::Clock::GameTime();
    const auto known = std::ranges::find(m_Attackers, role.DBID, &Attacker::roleId);
    if (known == m_Attackers.end())
        m_Attackers.push_back({role.DBID, now});
    else
        known->lastTime = now;
}

bool PlayerTargets::RemoveAttacker(const Role& role)
{
    return std::erase_if(m_Attackers, [&](const Attacker& one) { return one.roleId == role.DBID; }) > 0;
}

std::vector<Role*> PlayerTargets::Attackers()
{
    constexpr double REMOVE_ATTACKER_TIME = 10; // seconds
    std::erase_if(m_Attackers, [now = engine::Clock::GameTime()](const Attacker& one) {
        const Role* const role = Roles().FindRole(one.roleId);
        return one.lastTime + REMOVE_ATTACKER_TIME < now || !role || !role->IsAlive();
    });
    std::vector<Role*> roles;
    for (auto one = m_Attackers.rbegin(); one != m_Attackers.rend(); ++one)
        roles.push_back(Roles().FindRole(one->roleId));
    return roles;
}

// ---- Frames

// Whoever fights by himself leaves players alone unless the scripts say otherwise.
bool PlayerTargets::MayStay(const Role* role) const
{
    const bool isSpared =
        m_Self.Auto.IsAutoAttac() && !role->IsMonster() && role != &m_Self && !m_Self.Settings.AUTOFIGHT_ISATTACPLAYER;
    return role->IsAliveOrAllowSelectCorpse() && !isSpared;
}

void PlayerTargets::Update()
{
    if (const Aim target = m_Self.AttackObject(); !target.IsGround()) {
        const Role* const role = target.Who();
        if (m_Self.HasAttackObject() && (!role || !role->IsAlive() || !RoleAttacAble(role) || !MayStay(role)))
            m_Self.ClearAttacObj();
    }
    Aim& skill = m_Self.Spells.m_SkillAttacRole;
    if (const Role* const role = skill.Who(); role && !MayStay(role))
        skill = {};
    if (const Role* const role = m_SkillLockRole.Get(); !role || !MayStay(role) || role == &m_Self)
        m_SkillLockRole = {};
    if (m_CounterAttackID > 1 && !Roles().FindRole(m_CounterAttackID))
        m_CounterAttackID = SavedCounterAttack();
    if (m_ForceAttacFlag)
        ForceAttack();
    else if (m_Self.GetCurStatus() != STATE_ATTACK)
        m_ForceAttacClick = false;
}

void PlayerTargets::Reset()
{
    m_SkillLockRole = {};
    m_ForceAttacFlag = false;
}

void PlayerTargets::Begin()
{
    Reset();
    m_Attackers.clear();
    m_CounterAttackID = SavedCounterAttack();
}
