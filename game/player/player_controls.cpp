#include "game/player/player_controls.h"

#include "game/player/assistant_ai.h"
#include "game/player/player_self.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/settings/basic_setting.h"
#include "game/settings/skill_locks.h"

namespace {

// Does it for the player in the world; the result's default without one.
template <class Act>
auto With(Act act)
{
    using Result = decltype(act(*PlayerSelf::Get()));
    PlayerSelf* const self = PlayerSelf::Get();
    return self ? act(*self) : Result();
}

} // namespace

// ---- By himself

void PlayerControls::WalkTo(Tile tile, int person)
{
    With([&](PlayerSelf& self) {
        if (self.Auto.IsAutoAttac())
            self.Auto.SetAutoAttac(false);
        self.ResetAutoQuestState();
        self.ClearAutoMoveData();
        self.SetAutoMove(person, tile.x, tile.z);
    });
}

bool PlayerControls::IsAutoAttac()
{
    return With([](PlayerSelf& self) { return self.Auto.IsAutoAttac(); });
}

void PlayerControls::SetAutoAttac(bool on)
{
    With([on](PlayerSelf& self) { self.Auto.SetAutoAttac(on); });
}

bool PlayerControls::IsAutoPickUpItem()
{
    return With([](PlayerSelf& self) { return self.Loot.IsAutoPickUpItem(); });
}

void PlayerControls::SetAutoPickUpItem(bool on)
{
    With([on](PlayerSelf& self) { self.Loot.SetAutoPickUpItem(on); });
}

void PlayerControls::CancelAutoPickUpItem()
{
    if (IsAutoPickUpItem())
        SetAutoPickUpItem(false);
}

void PlayerControls::ResetAutoQuestState()
{
    With([](PlayerSelf& self) { self.ResetAutoQuestState(); });
}

PlayerControls::Way PlayerControls::GetAutoMove()
{
    return With([](PlayerSelf& self) {
        return !self.HasAutoMove() ? None : self.GetQuestAction().m_questID > 0 ? ToQuest : ToPlace;
    });
}

void PlayerControls::FlyToAutoMoveEnd()
{
    With([](PlayerSelf& self) { self.FlyToAutoMoveEnd(); });
}

void PlayerControls::Ride()
{
    With([](PlayerSelf& self) { self.RideHorse(); });
}

void PlayerControls::CancelSkillMoveAttack()
{
    With([](PlayerSelf& self) { self.Spells.CancelSkillMoveAttack(); });
}

// ---- Blows and skills

bool PlayerControls::SkillForbidInCurMap(uint16_t skill)
{
    return With([skill](PlayerSelf& self) { return self.Costs.SkillForbidInCurMap(skill); });
}

void PlayerControls::UseCommonAttack(Role* target)
{
    With([target](PlayerSelf& self) mutable {
        if (!target || self.IsArounded()) // shut in, he reaches only whoever is beside him
            target = GetNearestMonster();
        if (target)
            self.Targets.SetCurSelectRole(target);
        self.Attack(target ? Aim(target) : Aim::Ground(self.FrontTile()));
        self.Targets.UseCommonAttack();
    });
}

bool PlayerControls::CheckMageTaoUseFirstSkill()
{
    return With([](PlayerSelf& self) { return self.First.CheckMageTaoUseFirstSkill(); });
}

bool PlayerControls::IsMageTaoFirstSkill(uint16_t skill)
{
    return With([skill](PlayerSelf& self) { return self.First.IsMageTaoFirstSkill(skill); });
}

void PlayerControls::ForceAttack(bool on)
{
    With([on](PlayerSelf& self) { self.Targets.SetForceAttacFlag(on); });
}

// ---- Targets

// Where the scripts want it so, enemies among the players come before monsters.
Role* PlayerControls::GetNearestMonster()
{
    return With([](PlayerSelf& self) -> Role* {
        constexpr int kFar = 500; // tiles
        if (RoleDataManager::Instance().CommonAttackSearchPlayer)
            if (Role* const enemy = GetNearestAttackablePlayer())
                return enemy;
        return Managers::Role()->GetNearestMonster(TileArea::Around(self.GetServerPos(), kFar), false);
    });
}

Role* PlayerControls::GetNearestAttackablePlayer()
{
    return Managers::Role()->GetNearestAttackablePlayer();
}

bool PlayerControls::CanReach(const Role& target)
{
    return Managers::Role()->CheckCanReachMonster(const_cast<Role*>(&target), true);
}

bool PlayerControls::SelectNextPlayer()
{
    return Managers::Role()->OnSelectTargetPlayer();
}

bool PlayerControls::SelectNextMonster()
{
    return Managers::Role()->OnSelectTargetMonster();
}

// ---- What lower rooms ask of him

static const bool s_fillsSkillLockRole =
    RoleManager::SkillLockRole.Fill([] { return With([](PlayerSelf& self) { return self.Targets.LockRole(); }); }) &&
    RoleManager::IsAutoFighting.Fill(PlayerControls::IsAutoAttac) &&
    RoleManager::StopCommand.Fill([] { With([](PlayerSelf& self) { self.Commands.StopCommand(); }); }) &&
    RoleManager::TargetSwitched.Fill(
        [](Role& role) { With([&](PlayerSelf& self) { self.Targets.AttackAfterSwitchObject(role); }); }) &&
    GameBasicConfigDataPool::UsesNoShiftKey.Fill(
        [](bool on) { With([on](PlayerSelf& self) { self.Pointer.SetUseShiftKey(!on); }); }) &&
    SkillLocks::ChangePrepareSkill.Fill([](uint32_t skill) {
        if (uint32_t(FirstSkills::PreparedSkill()) == skill)
            FirstSkills::PreparedSkill() = -1;
    });
