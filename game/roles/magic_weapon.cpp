#include "game/roles/magic_weapon.h"

#include "game/data/item_tables.h"
#include "game/roles/role_data_manager.h"

#include <utility>

void MagicWeapon::SetItemData(uint32_t id)
{
    const ItemDB* const item = ItemDBMgr::Instance().Get(uint16_t(id));
    m_AvatarID = item ? item->AvatarMan : 0;
    SetModel(m_AvatarID);
    if (!item || !RoleAvatar())
        return;
    const float height = m_AvatarID >= 9000 && m_AvatarID < 10000  ? 2.7f
                         : m_AvatarID >= 6000 && m_AvatarID < 7000 ? 1
                                                                   : 0;
    RoleAvatar()->SetLocalPosition({0, height, 0});
    SetScale(item->ModelScale ? float(item->ModelScale) / 100 : 1);
}

void MagicWeapon::Update()
{
    Role::Update();
    Keep(AVATARACTION_STAND);
    const Role* const owner = m_pRole.Get();
    if (!owner || !m_AvatarID)
        return;
    m_DirValue = owner->GetDir();
    SetYaw(owner->Yaw(), true);
    const ::Tile ahead = Direction8::GetDirectionOffset(m_DirValue);
    const glm::vec3 there = owner->GetPosition() - MAGICWEAPON_LENGTH * glm::vec3(ahead.x, 0, ahead.z);
    glm::vec3 now = std::exchange(m_IsPlaced, true) ? GetPosition() : there;
    now.x = glm::mix(now.x, there.x, 0.1f);
    now.z = glm::mix(now.z, there.z, 0.05f);
    now.y = there.y;
    SetPosition(now);
}

bool MagicWeapon::ShowsBody() const
{
    const Role* const owner = m_pRole.Get();
    const Avatar* const body = owner ? owner->RoleAvatar() : nullptr;
    return body && body->active() && owner->IsAlive();
}

// ---- Owners

void Role::SetMagicWeaponID(uint32_t item)
{
    if (IsHiddenModel || !RoleDataManager::Instance().USE_MAGICWEAPONAVATAR)
        return;
    if (!item)
        return RemoveMagicWeapon();
    if (!m_pMagicWeapon) {
        const NodeRef<MagicWeapon> weapon = Node::Make<MagicWeapon>(*this);
        weapon->Init(DBID);
        weapon->SetName(name() + "的法宝");
        m_pMagicWeapon = weapon;
    }
    static_cast<MagicWeapon&>(*m_pMagicWeapon).SetItemData(item);
}

void Role::RemoveMagicWeapon()
{
    if (const NodeRef<Role> weapon = std::exchange(m_pMagicWeapon, nullptr))
        weapon->Destroy(true);
}
