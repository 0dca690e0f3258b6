// Whom the player has chosen: found under his finger, marked on the ground, with an outline that says whether he may
// strike.
#include "game/lua/game_gui_data_bridge.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_effects.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/init_setting.h"
#include "game/skills/magic_manager.h"
#include "game/util/layer_util.h"

#include "engine/core/input.h"

namespace {

constexpr float kFar = 1000;

// How far away the ray meets it; nothing for what lies below its feet.
std::optional<float> Hit(const Role& role, const glm::vec3& from, const glm::vec3& way, float most)
{
    std::optional<float> nearest;
    for (const Avatar* const avatar : {role.RoleAvatar(), role.MountAvatar()}) {
        const engine::Collider* const body = avatar && avatar->active() ? avatar->Collider() : nullptr;
        const auto distance = body ? body->Hit(from, way, nearest.value_or(most)) : std::nullopt;
        if (distance && from.y + way.y * *distance >= role.GetPosition().y)
            nearest = distance;
    }
    return nearest;
}

bool PointerRay(glm::vec3& from, glm::vec3& way)
{
    const MainCamera* const view = Managers::Scene()->MainCamera();
    const engine::Camera* const camera = view ? view->camera() : nullptr;
    if (camera)
        camera->Ray(engine::Input::PointerPosition(), from, way);
    return camera != nullptr;
}

// Under great bodies the ring is greater.
float RingScale(const Role& role)
{
    const engine::Collider* const body = role.RoleAvatar() ? role.RoleAvatar()->Collider() : nullptr;
    return body && body->shape == engine::Collider::Shape::Capsule ? std::max(body->radius / 2, 1.f) : 1;
}

} // namespace

void RoleManager::SetCurSelect(Role* role)
{
    if (role && role->IsItem())
        return;
    Role* const before = m_RoleSelected.Role();
    if (role != before)
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_TOGGLE_SELECTED_TARGET,
                                                     std::to_string(before ? before->DBID : 0),
                                                     std::to_string(role ? role->DBID : 0));
    if (before && before != role)
        before->SetSelected(false);
    m_RoleSelected = SavedRole(role);
    RoleEffects::Remove(std::exchange(m_SelectedEffect, 0));
    if (!role)
        return;
    m_SelectedEffect = RoleEffects::Add(*role, GameSettingParse::Instance().GetGameInitSetting().SelectedMagicId, true);
    if (Magic* const ring = m_SelectedEffect ? Managers::Magic()->GetMagicByID(m_SelectedEffect) : nullptr)
        ring->EffectScale = RingScale(*role);
    role->SetSelected(true);
}

// Who died or went isn't chosen any more.
void RoleManager::UpdateSelectRole()
{
    if (m_SelectedEffect && !m_RoleSelected.Role())
        RoleEffects::Remove(std::exchange(m_SelectedEffect, 0));
}

bool RoleManager::IsPlayersTarget(const Role& role) const
{
    return m_PlayerSelf && (m_PlayerSelf->GetAttacRole() == &role || SkillLockRole() == &role);
}

Role* RoleManager::FindRoleMouseOn(FindRoleMouseOnType type)
{
    glm::vec3 from, way;
    return PointerRay(from, way) ? FindRoleOnRay(type, from, way) : nullptr;
}

bool RoleManager::IsUnderPointer(const Role& role)
{
    glm::vec3 from, way;
    return PointerRay(from, way) && Hit(role, from, way, kFar);
}

Role* RoleManager::FindRoleOnRay(FindRoleMouseOnType type, const glm::vec3& from, const glm::vec3& way)
{
    constexpr float kGround = 150;
    // People come before all that stand around them.
    for (Npc* const npc : m_NpcList)
        if (npc->IsDrawn() && Hit(*npc, from, way, kFar))
            return npc;

    Role* const chosen = m_RoleSelected.Role();
    const bool isOnChosen = type != Nearest && chosen && Hit(*chosen, from, way, kFar);
    if (isOnChosen && type == Retain)
        return chosen;
    const bool goesOn = isOnChosen && (type == Toggle || type == ToggleAttackAble);

    const ::Tile tile = Managers::Scene()->MouseOnTile();
    const auto lies = std::ranges::find_if(
        m_SenceItemList, [&](const RoleItem* item) { return !item->IsMagicItem() && item->GetCurGridPos() == tile; });
    m_ItemMouseOn = lies == m_SenceItemList.end() ? nullptr : *lies;

    Role* nearest = nullptr;
    float most = kFar;
    for (const auto& [id, role] : m_Roles) {
        if (role->IsNpc() || role->IsPlayerSelf() || role->IsItem() || !role->IsAlive() || !role->CanSelect() ||
            !role->IsDrawn() || (m_IgnorePet && role->IsMyServant()) || (goesOn && role.Get() == chosen))
            continue;
        const std::optional<float> distance = Hit(*role, from, way, most);
        if (!distance || *distance >= most ||
            (type == ToggleAttackAble && !RoleDataManager::Instance().canAttackTargetInCurrentMode(role.Get())))
            continue;
        most = *distance;
        nearest = role.Get();
    }
    if (nearest)
        return nearest;
    if (RoleDataManager::Instance().SELECT_CORPSE_TYPE == 1)
        if (const auto ground = engine::Rays::Cast(from, way, kGround, 1u << int(eLayer::Terrain)))
            nearest = GetPlayerCorpseOnGrid(Managers::Scene()->Map.WorldToTile(ground->point));
    return nearest ? nearest : goesOn ? chosen : nullptr;
}
