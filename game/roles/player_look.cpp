// What a player's model follows besides his equipment: hats and shields that aren't shown, one look for all, and shapes
// that buffs give.
#include "game/data/item_tables.h"
#include "game/data/look_tables.h"
#include "game/resources/resource_manager.h"
#include "game/roles/player.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/settings/game_setting_parse.h"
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

// ---- In each frame, while the model is there

void Player::UpdateAvatarPart()
{
    if (std::exchange(mHideHat, HIDE_HAT) != HIDE_HAT)
        SetAvatarComponent(AVATAR_ARMET, GetHairStyle());
    if (std::exchange(mHideShield, HIDE_SHIELD) != HIDE_SHIELD)
        SetAvatarComponent(AVATAR_SHIELD, HIDE_SHIELD ? 0 : m_RoleProperty.ShieldID);

    const GameSettingDataExt* const more =
        IsPlayerSelf() ? GameSettingParse::Instance().GetGameSettingDataExt() : nullptr;
    const bool hidesWings = !IsPlayerSelf() ? IsOn(HIDEOTHERROLEWING)
                                            : more && !more->m_BasicSettingData.SettingList.empty() &&
                                                  more->m_BasicSettingData.SettingList[0];
    if (const AvatarComponent* const wings = RoleAvatar()->GetAvatarComponent(AVATAR_WING, false);
        wings && wings->Model() && wings->Model()->IsActive() == hidesWings)
        wings->Model()->SetActive(!hidesWings);
    if (IsPlayerSelf())
        return;

    const bool isUniform = GetUniformState();
    if (std::exchange(m_UniformState, isUniform) == isUniform)
        return;
    m_DeadEnd |= IsDead;
    if (!isUniform) {
        m_AvatarPartList = {}; // his own come back
        if (InAvatarBuffState())
            return UpdateAvatarBuffProperty();
        RefreshAvatarList();
        return RefreshAvatar();
    }
    const RoleDataManager& settings = RoleDataManager::Instance();
    const size_t job = Job() >= 1 && Job() <= 4 ? size_t(Job()) : 1;
    const RoleDataManager::Uniform& uniform =
        (Gender() == gender_male ? settings.UniformAvatarMale : settings.UniformAvatarFemale)[job];
    for (size_t part = 0; part < AVATAR_HAT_HAIR; ++part)
        if (uniform[part])
            m_AvatarPartList[part] = uniform[part];
    RefreshAvatar();
}

bool Player::GetUniformState() const
{
    const Role* const self = Managers::Role()->GetPlayerSelf();
    return IsOn(UNIFORMAVATAR_PLAYER) &&
           (!IsOn(NOT_UNIFORMAVATAR_FAMILY_PLAYER) || !self || m_RoleProperty.family_name.empty() ||
            m_RoleProperty.family_name != self->m_RoleProperty.family_name);
}

// ---- Shapes of buffs

void Player::UpdateAvatarBuffProperty()
{
    const AvatarDB* const shape = GetAvatarData();
    if (!shape) {
        m_ModelGender = gender_null;
        m_AvatarPartList = {};
        RefreshAvatarList();
        return RefreshAvatar();
    }
    const CRoleProperty& own = m_RoleProperty;
    const auto wear = [this](int part, bool shows, uint32_t model, uint32_t otherwise) {
        m_AvatarPartList[size_t(part)] = !shows ? 0 : model ? model : otherwise;
    };
    wear(AVATAR_ARMET, shape->HairShow, shape->HairID, own.HairStyle);
    wear(AVATAR_WING, shape->WingShow, shape->WingID, own.WingsID);
    wear(AVATAR_WEAP, shape->WeaponsShow, shape->WeaponsID, own.WeaponID);
    wear(AVATAR_SHIELD, shape->ShieldShow, shape->ShieldID, own.ShieldID);
    m_AvatarPartList[AVATAR_HORSE] = m_AvatarEnableRideHorse ? own.MountID : 0;
    SetModel(!shape->ModelShow ? 0 : shape->ModelID ? shape->ModelID : own.ClothesID);
}
