// Effects on roles, by handles: one that has ended meanwhile takes no harm.
#pragma once

#include <cstdint>

class Role;

namespace RoleEffects {

// 0 when there is none of that id.
uint64_t Add(Role& role, uint32_t magic, bool lasts);
void Remove(uint64_t effect);
void SetActive(uint64_t effect, bool active);

} // namespace RoleEffects
