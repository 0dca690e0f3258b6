// What a player's model follows besides his equipment: hats and shields that aren't shown, one look for all, and shapes
// that buffs give.
#include "game/data/item_tables.h"
#include "game/data/look_tables.h"
#include "game/resources/resource_manager.h"
#include "game/roles/player.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/setting_data_ext.h"
#include "game/stores/gui_data_manager.h"

using namespace protocol;

// ---- Hair

// The one that the player has put on.
static const FashionDB* OwnCostume()
{
    const ItemGUIDataCL* const worn = GUIDataManager::Instance().m_RoleEquiment.At(site_fashion);
    const ItemDB* const item = worn && worn->ItemID ? ItemDBMgr::Instance().Get(uint16_t(worn->ItemID)) : nullptr;
    return item && item->FashionId ? FashionDBMgr::Instance().Get(uint32_t(item->FashionId)) : nullptr;
}

uint32_t Player::GetHairStyle() const
{
    const bool wearsCostume = IsPlayerSelf() && RoleDataManager::Instance().m_OwnFashion.clothes;
    const FashionDB* const costume = wearsCostume ? OwnCostume() : nullptr;
    return HIDE_HAT || (costume && !costume->HatShow) ? GetRealHair() : m_RoleProperty.HairStyle;
}

// Below the hat: a style of the hairdresser's, or hair that is an item.
uint32_t Player::GetRealHair() const
{
    constexpr uint32_t kItems = 0xff00;
    if (!RoleDataManager::IsHatID(m_RoleProperty.HairStyle))
        return m_RoleProperty.HairStyle;
    if (const FashionDB* const costume = IsPlayerSelf() ? OwnCostume() : nullptr;
        costume && costume->HatShow && costume->HairModelID)
        return costume->HairModelID;
    const auto style = uint32_t(m_RoleProperty.Property[role_hair]);
    if (!(style & kItems))
        return CRoleProperty::GetHairModel(Gender(), style);
    const ItemDB* const item = ItemDBMgr::Instance().Get(uint16_t(style));
    return !item                     ? CRoleProperty::GetHairModel(Gender(), 0)
           : Gender() == gender_male ? item->AvatarMan
                                     : item->AvatarWomen;
}

// ---- What he wears

// As long as all others look alike nothing else of him is seen; a buff's shape hides what the server has dressed him in
// for a while, and that his own things.
AvatarParts Player::PartsToWear() const
{
    const CRoleProperty& own = m_RoleProperty;
    AvatarParts parts{};
    parts[AVATAR_BODY] = own.ClothesID;
    parts[AVATAR_ARMET] = GetHairStyle();
    parts[AVATAR_WING] = own.WingsID;
    parts[AVATAR_WEAP] = own.WeaponID;
    parts[AVATAR_SHIELD] = own.ShieldID;
    parts[AVATAR_HORSE] = own.MountID;
    if (const AvatarDB* const shape = GetAvatarData()) {
        const auto wear = [&parts](int part, bool shows, uint32_t model) {
            parts[size_t(part)] = !shows ? 0 : model ? model : parts[size_t(part)];
        };
        wear(AVATAR_BODY, shape->ModelShow, shape->ModelID);
        wear(AVATAR_ARMET, shape->HairShow, shape->HairID);
        wear(AVATAR_WING, shape->WingShow, shape->WingID);
        wear(AVATAR_WEAP, shape->WeaponsShow, shape->WeaponsID);
        wear(AVATAR_SHIELD, shape->ShieldShow, shape->ShieldID);
        wear(AVATAR_HORSE, m_AvatarEnableRideHorse, 0);
    } else {
        constexpr std::pair<const char*, int> kGiven[] = {{"_p_bd_", AVATAR_BODY},
                                                          {"_p_hr_", AVATAR_ARMET},
                                                          {"_p_hd_", AVATAR_ARMET},
                                                          {"_p_wp_", AVATAR_WEAP},
                                                          {"_p_wg_", AVATAR_WING}};
        for (const auto& [key, part] : kGiven)
            if (const int32_t model = m_CustomData.GetInt(key))
                parts[size_t(part)] = uint32_t(model);
    }
    if (m_UniformState) {
        const RoleDataManager& settings = RoleDataManager::Instance();
        const size_t job = Job() >= 1 && Job() <= 4 ? size_t(Job()) : 1;
        const RoleDataManager::Uniform& uniform =
            (Gender() == gender_male ? settings.UniformAvatarMale : settings.UniformAvatarFemale)[job];
        for (size_t part = 0; part < AVATAR_HAT_HAIR; ++part)
            if (uniform[part])
                parts[part] = uniform[part];
    }
    if (HIDE_SHIELD)
        parts[AVATAR_SHIELD] = 0;
    return parts;
}

void Player::RefreshAvatarList()
{
    const AvatarParts parts = PartsToWear();
    if (std::exchange(m_AvatarPartList, parts) != parts)
        RefreshAvatar();
}

bool Player::GetUniformState() const
{
    const Role* const self = Managers::Role()->GetPlayerSelf();
    return self != this && IsOn(UNIFORMAVATAR_PLAYER) &&
           (!IsOn(NOT_UNIFORMAVATAR_FAMILY_PLAYER) || !self || m_RoleProperty.family_name.empty() ||
            m_RoleProperty.family_name != self->m_RoleProperty.family_name);
}

void Player::UpdateAvatarBuffProperty()
{
    RefreshAvatarList();
    UpdateModelScale();
}

// In each frame, while the model is there.
void Player::UpdateAvatarPart()
{
    const GameSettingDataExt* const more =
        IsPlayerSelf() ? GameSettingParse::Instance().GetGameSettingDataExt() : nullptr;
    const bool hidesWings = !IsPlayerSelf() ? IsOn(HIDEOTHERROLEWING)
                                            : more && !more->m_BasicSettingData.SettingList.empty() &&
                                                  more->m_BasicSettingData.SettingList[0];
    if (const AvatarComponent* const wings = RoleAvatar()->GetAvatarComponent(AVATAR_WING, false);
        wings && wings->Model() && wings->Model()->IsActive() == hidesWings)
        wings->Model()->SetActive(!hidesWings);

    const bool isUniform = GetUniformState();
    if (mHideHat == HIDE_HAT && mHideShield == HIDE_SHIELD && m_UniformState == isUniform)
        return;
    mHideHat = HIDE_HAT;
    mHideShield = HIDE_SHIELD;
    m_UniformState = isUniform;
    RefreshAvatarList();
}
