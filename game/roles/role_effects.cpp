#include "game/roles/role_effects.h"

#include "game/base/not_built.h"

namespace RoleEffects {

uint64_t Add(Role&, uint32_t, bool)
{
    NotBuilt("effects on roles");
    return 0;
}

void Remove(uint64_t) {}

void SetActive(uint64_t, bool) {}

} // namespace RoleEffects
