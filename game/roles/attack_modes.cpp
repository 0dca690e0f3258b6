// Whom the player may attack in which mode.
#include "game/data/creature_tables.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/util/guid_utility.h"

using namespace protocol;

const Player* RoleDataManager::getRoleOwner(const Role* target, uint64_t& owner)
{
    owner = 0;
    if (!target)
        return nullptr;
    if (GUIDUtility::IS_CLIENT_PLAYER_GUID(target->DBID)) {
        owner = target->DBID;
        return dynamic_cast<const Player*>(target);
    }
    if (!target->IsMonster() || !target->HasMaster())
        return nullptr;
    const Player* player = nullptr;
    if ((owner = target->GetMasterGuid()))
        player = Managers::Role()->GetPlayerByGuid(owner);
    else if ((player = Managers::Role()->GetPlayerByName(target->GetMasterName())))
        owner = player->DBID;
    return player;
}

bool RoleDataManager::isSameCamp(const Player* one, const Player* other)
{
    return one && other && (one == other || (one->GetRoleCamp() > 0 && one->GetRoleCamp() == other->GetRoleCamp()));
}

bool RoleDataManager::canAttackTargetInCurrentMode(const Role* target) const
{
    const RoleManager& roles = *Managers::Role();
    const Player* const self = roles.GetPlayerSelf();
    if (!self || !self->IsAlive() || !target || !target->IsAlive() || target == self ||
        target->DBID == roles.GetPlayerHeroGUID())
        return false;
    const bool isMonster = GUIDUtility::IS_MONSTER_GUID(target->DBID);
    if (!isMonster && !GUIDUtility::IS_CLIENT_PLAYER_GUID(target->DBID))
        return false;
    if (const auto* const monster = isMonster ? dynamic_cast<const Monster*>(target) : nullptr) {
        const MonsterDB* const kind = monster->GetMonsterDB();
        if (!kind || !kind->CanAtk)
            return false;
    }

    uint64_t id = 0;
    const Player* const owner = getRoleOwner(target, id);
    const std::string& family = self->m_RoleProperty.family_name;
    switch (self->m_RoleProperty.Property[role_atk_mode]) {
    case atk_mode_all:
        return true;
    case atk_mode_peace:
        return isMonster && !target->HasMaster();
    case atk_mode_team:
        return owner != self && (!owner || !IsInTeam(id));
    case atk_mode_guild:
        return owner != self && (!owner || family.empty() || owner->m_RoleProperty.family_name != family);
    case atk_mode_pk:
        return owner ? owner != self && owner->m_RoleProperty.Property[role_pk] > YELLOW_PKDATA : id == 0;
    case atk_mode_alliance:
        return owner != self && (!owner || !IsFamilyWarAlly(owner->m_RoleProperty.family_name));
    case atk_mode_camp:
        return owner != self && !isSameCamp(self, owner);
    default:
        return false;
    }
}
