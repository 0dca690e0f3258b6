#include "game/roles/role_effects.h"

#include "game/roles/role.h"
#include "game/skills/magic_manager.h"

namespace RoleEffects {

uint64_t Add(Role& role, uint32_t id, bool lasts)
{
    MagicManager* const magices = Managers::Magic();
    if (!magices || !id)
        return 0;
    Magic* const magic = lasts ? magices->AddMagicToRole(int32_t(id), &role)
                               : magices->CreateTargetMagic(int32_t(id), &role, role.GetPosition());
    if (!magic)
        return 0;
    magic->Loop = lasts;
    return magic->MagicID;
}

void Remove(uint64_t effect)
{
    if (MagicManager* const magices = effect ? Managers::Magic() : nullptr)
        magices->DestroyMagic(effect);
}

void SetActive(uint64_t effect, bool active)
{
    MagicManager* const magices = effect ? Managers::Magic() : nullptr;
    if (Magic* const magic = magices ? magices->GetMagicByID(effect) : nullptr)
        magic->SetActive(active);
}

} // namespace RoleEffects
