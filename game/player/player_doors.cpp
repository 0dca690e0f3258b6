// What the pointer and the keys do to the player's own role.
#include "game/gui/gui_events.h"
#include "game/net/net_module.h"
#include "game/player/game_proc.h"
#include "game/player/player_self.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/settings/game_setting_parse.h"
#include "game/skills/magic_manager.h"

#include <utility>

namespace {

Role* RoleUnderPointer()
{
    using Roles = RoleManager;
    return Managers::Role()->FindRoleMouseOn(RoleDataManager::Instance().TOGGLE_OVERLAPPING_SELECTION ? Roles::Toggle
                                                                                                      : Roles::Nearest);
}

void TapRoles(int msg, int)
{
    PlayerSelf* const self = PlayerSelf::Get();
    if (!self)
        return;
    Managers::Scene()->SetMouseOnPosDirty();
    const Tile tile = Managers::Scene()->MouseOnTile();
    if (msg == LBUTTONDOWN || msg == LBUTTONUP) // the latter with sticks that take every touch first
        self->Pointer.Tap(RoleUnderPointer(), tile);
    else if (msg == RBUTTONDOWN)
        self->Pointer.OnRBtnDown(tile);
    else if (msg == RBUTTONUP)
        self->Pointer.OnRBtnUp();
}

std::optional<GameProc::RoleUnderPointer> RoleMouseOn()
{
    const Role* const role = RoleUnderPointer();
    if (!role)
        return std::nullopt;
    const auto* const monster = role->IsMonster() ? static_cast<const Monster*>(role) : nullptr;
    using Kind = GameProc::RoleUnderPointer;
    return Kind{monster            ? Kind::Monster
                : role->IsPlayer() ? Kind::Player
                                   : Kind::Other,
                role->DBID, monster ? monster->m_TemplateID : 0,
                RoleDataManager::Instance().canAttackTargetInCurrentMode(role)};
}

uint32_t StepTime()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    return self ? uint32_t(self->GetProperty(protocol::role_move_speed)) : 0;
}

const bool s_filled =
    GameProc::TapRoles.Fill(TapRoles) && PlayerSelf::MapKeyName.Fill([] {
        const GameSceneManager* const scene = Managers::Scene();
        return scene ? scene->GetMapKeyName() : std::string();
    }) &&
    GameProc::RoleMouseOn.Fill(RoleMouseOn) && NetModule::MoveSpeed.Fill(StepTime) &&
    GameProc::MouseOnItem.Fill([] { return Managers::Role()->IsItemOnGrid(Managers::Scene()->MouseOnTile()); });

} // namespace
