// A small thing that floats behind its owner: a flying sword, a charm. It is no role among the others; its owner
// updates it.
#pragma once

#include "game/roles/role.h"

class MagicWeapon : public Role {
public:
    static inline float MAGICWEAPON_LENGTH = 1.5f; // how far behind its owner
    explicit MagicWeapon(Role& owner) : m_pRole(&owner) { m_RoleType = type_grid; }

    eRoleType RoleType() const override { return eRoleType::MagicWeapon; }
    void SetItemData(uint32_t item); // its model; none for an unknown item
    void Update() override;

protected:
    bool ShowsBody() const override; // with its owner, while he lives

private:
    RoleRef m_pRole;
    bool m_IsPlaced = false;
    uint32_t m_AvatarID = 0;
};
