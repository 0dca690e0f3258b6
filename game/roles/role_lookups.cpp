// Questions to the role manager: who is it, who stands there, who is near.
#include "game/data/creature_tables.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/util/guid_utility.h"

#include "engine/world/collider.h"

#include <algorithm>

namespace {

template <class T, class Test>
T* First(const std::vector<T*>& roles, Test test)
{
    const auto found = std::ranges::find_if(roles, test);
    return found == roles.end() ? nullptr : *found;
}

bool IsWithin(const Role& role, const Role& other, int32_t distance)
{
    return role.Tile.Distance(other.Tile) <= distance;
}

} // namespace

// ---- By who they are

Role* RoleManager::FindRoleByName(std::string_view name) const
{
    for (const auto& [id, role] : Roles())
        if (role->m_RoleProperty.roleName == name)
            return role.Get();
    return nullptr;
}

// Whom the player sees himself, or his hero. An id promises a kind, but whoever sent it may be wrong.
template <class T>
T* RoleManager::Seen(uint64_t id, bool hero) const
{
    Role* const role = FindRole(id);
    return role && role->m_Sight & (hero ? 2 : 1) ? dynamic_cast<T*>(role) : nullptr;
}

Monster* RoleManager::GetMonster(uint64_t id, bool hero) const
{
    return GUIDUtility::IS_MONSTER_GUID(id) ? Seen<Monster>(id, hero) : nullptr;
}

Npc* RoleManager::GetNPC(uint64_t id) const
{
    return GUIDUtility::GUID_TYPE_PART(id) == E_OBJ_NPC ? Seen<Npc>(id, false) : nullptr;
}

Player* RoleManager::GetOtherPlayer(uint64_t id, bool hero) const
{
    return GUIDUtility::IS_CLIENT_PLAYER_GUID(id) ? Seen<Player>(id, hero) : nullptr;
}

Player* RoleManager::GetPlayerByGuid(uint64_t id) const
{
    if (!m_PlayerSelf)
        return nullptr;
    return id == m_PlayerSelf->DBID ? m_PlayerSelf.Get()
           : id == m_CurHeroGUID    ? GetPlayerHero()
                                    : GetOtherPlayer(id, false);
}

Player* RoleManager::GetPlayerByName(std::string_view name) const
{
    if (!m_PlayerSelf)
        return nullptr;
    const auto isCalled = [name](const Player* player) { return player->m_RoleProperty.roleName == name; };
    return isCalled(m_PlayerSelf.Get()) ? m_PlayerSelf.Get() : First(m_PlayerList, isCalled);
}

Player* RoleManager::FindMaster(const Role& servant) const
{
    const std::string name = servant.GetMasterName();
    return name.empty() ? GetPlayerByGuid(servant.GetMasterGuid()) : GetPlayerByName(name);
}

Monster* RoleManager::GetServant(std::string_view masterName) const
{
    return First(m_MonsterList, [&](const Monster* monster) {
        const MonsterDB* const kind = monster->GetMonsterDB();
        return monster->GetMasterName() == masterName && !(kind && kind->Catch) && monster->IsAlive() &&
               !(m_IgnoreInvisibleServant && monster->IsInVisible());
    });
}

// ---- By their tiles

Role* RoleManager::GetRoleOnGrid(::Tile tile) const
{
    const MapData* const map = Managers::Scene()->Map.Data();
    if (!map)
        return nullptr;
    // On its way it is one tile behind the one that it goes to; a step that it was only told of hasn't begun.
    const auto stands = [map, tile](const Role* role) {
        return uint32_t(role->Tile.x - tile.x + 1) <= 2 && uint32_t(role->Tile.z - tile.z + 1) <= 2 &&
               map->WorldPosToTile(role->m_Position) == tile;
    };
    if (m_PlayerSelf && stands(m_PlayerSelf.Get()))
        return m_PlayerSelf.Get();
    const auto last = [&](const auto& roles) -> Role* {
        const auto found = std::find_if(roles.rbegin(), roles.rend(), stands);
        return found == roles.rend() ? nullptr : *found;
    };
    Role* const player = last(m_PlayerList);
    return player ? player : last(m_MonsterList);
}

Role* RoleManager::GetOtherRoleOnGrid(::Tile tile) const
{
    const auto stands = [tile](const Role* role) { return role->Tile == tile; };
    if (Player* const player = First(GetNearbyPlayers(), stands))
        return player;
    return First(m_MonsterList, stands);
}

Role* RoleManager::GetAliveRoleOnServerGrid(::Tile tile) const
{
    for (const auto& [id, role] : Roles())
        if (role->IsAlive() && tile != ::Tile::invalid && role->GetServerPos() == tile)
            return role.Get();
    return nullptr;
}

Role* RoleManager::GetPlayerCorpseOnGrid(::Tile tile) const
{
    return First(m_PlayerList,
                 [tile](const Player* player) { return player->IsDead && player->GetCurGridPos() == tile; });
}

// ---- By where they are

std::vector<Role*> RoleManager::TestCollide(const glm::vec3& point, bool ignoreHeight) const
{
    std::vector<Role*> found;
    const ::Tile tile = Managers::Scene()->Map.WorldToTile(point);
    for (const auto& [id, role] : Roles()) {
        if (const engine::Collider* const body = role->RoleAvatar() ? role->RoleAvatar()->Collider() : nullptr) {
            glm::vec3 lowest, highest, at = point;
            body->Bounds(lowest, highest);
            if (ignoreHeight)
                at.y = (lowest.y + highest.y) / 2;
            if (body->BoundsContain(at))
                found.push_back(role.Get());
        }
        if (role->Tile == tile)
            found.push_back(role.Get());
    }
    return found;
}

std::vector<Role*> RoleManager::TestDistance(const glm::vec3& point, float distance) const
{
    std::vector<Role*> found;
    for (const auto& [id, role] : Roles()) {
        glm::vec3 way = role->GetPosition() - point;
        way.y = 0;
        if (glm::dot(way, way) <= distance * distance)
            found.push_back(role.Get());
    }
    return found;
}

int32_t RoleManager::GetMonsterCountByDistance(const Role* target, int32_t distance) const
{
    if (!target || !m_PlayerSelf)
        return 0;
    return int32_t(std::ranges::count_if(Roles(), [&](const auto& entry) {
        const Role& role = *entry.second;
        return role.IsMonster() && role.IsAlive() && &role != target && !role.IsMyServant() &&
               IsWithin(role, *target, distance);
    }));
}

int32_t RoleManager::AroundMonsterCount(Role* role) const
{
    return !role ? 0 : int32_t(std::ranges::count_if(GetAllMonsters(), [role](Monster* monster) {
        return !monster->HasMaster() && monster->IsAlive() &&
               monster->GetServerPos().Distance(role->GetServerPos()) == 1;
    }));
}

Player* RoleManager::GetFirstAlivePlayer(int32_t distance) const
{
    return First(GetNearbyPlayers(), [&](const Player* player) {
        return player->IsAlive() && (distance < 0 || (m_PlayerSelf && IsWithin(*player, *m_PlayerSelf, distance)));
    });
}

Monster* RoleManager::GetFirstAliveMonster(int32_t distance) const
{
    return First(GetAllMonsters(), [&](const Monster* monster) {
        return monster->IsAlive() && (distance < 0 || (m_PlayerSelf && IsWithin(*monster, *m_PlayerSelf, distance)));
    });
}
