// What the interface's buttons have the player's role do.
#include "game/player/assistant_ai.h"
#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/settings/basic_setting.h"
#include "game/settings/skill_locks.h"

namespace {

// For the player in the world; the result's default without one.
template <class Result, class... Args>
auto With(Result (*act)(PlayerSelf&, Args...))
{
    return [act](Args... args) -> Result {
        PlayerSelf* const self = PlayerSelf::Get();
        return self ? act(*self, args...) : Result();
    };
}

// Where the scripts want it so, enemies among the players come before monsters.
Role* GetNearestMonster(PlayerSelf& self)
{
    constexpr int kFar = 500; // tiles
    const RoleManager& roles = *Managers::Role();
    if (RoleDataManager::Instance().CommonAttackSearchPlayer)
        if (Role* const enemy = roles.GetNearestAttackablePlayer())
            return enemy;
    return roles.GetNearestMonster(TileArea::Around(self.GetServerPos(), kFar), false);
}

void UseCommonAttack(PlayerSelf& self, Role* target)
{
    if (!target || self.IsArounded()) // shut in, he reaches only whoever is beside him
        target = GetNearestMonster(self);
    if (target)
        self.Targets.SetCurSelectRole(target);
    self.Attack(target ? Aim(target) : Aim::Ground(self.FrontTile()));
    self.Targets.UseCommonAttack();
}

PlayerControls::Way GetAutoMove(PlayerSelf& self)
{
    return !self.HasAutoMove()                   ? PlayerControls::None
           : self.GetQuestAction().m_questID > 0 ? PlayerControls::ToQuest
                                                 : PlayerControls::ToPlace;
}

using Controls = PlayerControls;

const bool s_byItself =
    Controls::IsAutoAttac.Fill(With(+[](PlayerSelf& self) { return self.Auto.IsAutoAttac(); })) &&
    Controls::SetAutoAttac.Fill(With(+[](PlayerSelf& self, bool on) { self.Auto.SetAutoAttac(on); })) &&
    Controls::IsAutoPickUpItem.Fill(With(+[](PlayerSelf& self) { return self.Loot.IsAutoPickUpItem(); })) &&
    Controls::SetAutoPickUpItem.Fill(With(+[](PlayerSelf& self, bool on) { self.Loot.SetAutoPickUpItem(on); })) &&
    Controls::CancelAutoPickUpItem.Fill(With(+[](PlayerSelf& self) {
        if (self.Loot.IsAutoPickUpItem())
            self.Loot.SetAutoPickUpItem(false);
    })) &&
    Controls::ResetAutoQuestState.Fill(With(+[](PlayerSelf& self) { self.ResetAutoQuestState(); })) &&
    Controls::SetAutoMove.Fill(With(+[](PlayerSelf& self, Tile tile, int person) {
        self.ClearAutoMoveData();
        self.SetAutoMove(person, tile.x, tile.z);
    })) &&
    Controls::GetAutoMove.Fill(With(GetAutoMove)) &&
    Controls::FlyToAutoMoveEnd.Fill(With(+[](PlayerSelf& self) { self.FlyToAutoMoveEnd(); })) &&
    Controls::Ride.Fill(With(+[](PlayerSelf& self) { self.RideHorse(); })) &&
    Controls::CancelSkillMoveAttack.Fill(With(+[](PlayerSelf& self) { self.Spells.CancelSkillMoveAttack(); }));

const bool s_fights =
    Controls::SkillForbidInCurMap.Fill(
        With(+[](PlayerSelf& self, uint16_t skill) { return self.Costs.SkillForbidInCurMap(skill); })) &&
    Controls::UseCommonAttack.Fill(With(UseCommonAttack)) &&
    Controls::CheckMageTaoUseFirstSkill.Fill(
        With(+[](PlayerSelf& self) { return self.First.CheckMageTaoUseFirstSkill(); })) &&
    Controls::IsMageTaoFirstSkill.Fill(
        With(+[](PlayerSelf& self, uint16_t skill) { return self.First.IsMageTaoFirstSkill(skill); })) &&
    Controls::ForceAttack.Fill(With(+[](PlayerSelf& self, bool on) { self.Targets.SetForceAttacFlag(on); }));

const bool s_targets =
    Controls::GetNearestMonster.Fill(With(GetNearestMonster)) &&
    Controls::GetNearestAttackablePlayer.Fill(
        []() -> Role* { return Managers::Role()->GetNearestAttackablePlayer(); }) &&
    Controls::CanReach.Fill(
        [](const Role& target) { return Managers::Role()->CheckCanReachMonster(const_cast<Role*>(&target), true); }) &&
    Controls::SelectNextPlayer.Fill([] { return Managers::Role()->OnSelectTargetPlayer(); }) &&
    Controls::SelectNextMonster.Fill([] { return Managers::Role()->OnSelectTargetMonster(); }) &&
    RoleManager::SkillLockRole.Fill(With(+[](PlayerSelf& self) { return self.Targets.LockRole(); })) &&
    RoleManager::IsAutoFighting.Fill(With(+[](PlayerSelf& self) { return self.Auto.IsAutoAttac(); })) &&
    RoleManager::StopCommand.Fill(With(+[](PlayerSelf& self) { self.Commands.StopCommand(); })) &&
    RoleManager::TargetSwitched.Fill([](Role& role) {
        if (PlayerSelf* const self = PlayerSelf::Get())
            self->Targets.AttackAfterSwitchObject(role);
    });

const bool s_settings = GameBasicConfigDataPool::UsesNoShiftKey.Fill([](bool on) {
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->Pointer.SetUseShiftKey(!on);
}) && SkillLocks::ChangePrepareSkill.Fill([](uint32_t skill) {
    if (uint32_t(FirstSkills::PreparedSkill()) == skill)
        FirstSkills::PreparedSkill() = -1;
});

} // namespace
