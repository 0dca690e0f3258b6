#include "game/roles/role_property.h"

#include "game/data/item_tables.h"
#include "game/data/look_tables.h"
#include "game/roles/role_data_manager.h"

using namespace protocol;

namespace {

constexpr uint8_t kLeftHand = 6;   // ItemDB::WeaponType
constexpr uint32_t kHatColor = 28; // hats keep their own
constexpr uint32_t kMostStyles = 255;

// Which columns of an item a gender wears.
struct Wardrobe {
    uint32_t ItemDB::* avatar;
    uint32_t ItemDB::* wings;
    uint32_t ItemDB::* clothWings;
    uint32_t ItemDB::* shadow;
    uint32_t hair;       // model of style 0
    uint32_t formalHair; // with clothes 25000 to 25999, of job 0
};

constexpr Wardrobe kMan{
    &ItemDB::AvatarMan, &ItemDB::WingAvatarMan, &ItemDB::ClothWingMan, &ItemDB::ShadowAvatarMan, 7000, 26999};
constexpr Wardrobe kWoman{
    &ItemDB::AvatarWomen, &ItemDB::WingAvatarWomen, &ItemDB::ClothWingWomen, &ItemDB::ShadowAvatarWomen, 7300, 27499};

const ItemDB* Item(uint32_t id)
{
    return id ? ItemDBMgr::Instance().Get(uint16_t(id)) : nullptr;
}

void PutOnHair(CRoleProperty& record, const Wardrobe& wardrobe)
{
    if (record.HairStyle > kMostStyles) {
        if (const ItemDB* const hat = Item(record.HairStyle))
            record.HairStyle = hat->*wardrobe.avatar;
        record.HairColor = kHatColor;
        return;
    }
    record.HairStyle = uint16_t(record.HairStyle + wardrobe.hair);
    if (record.ClothesID >= 25000 && record.ClothesID < 26000)
        record.HairStyle = uint32_t(record.Job()) + wardrobe.formalHair;
}

// A costume goes over everything, part by part.
void PutOnFashion(CRoleProperty& record, const FashionDB& fashion)
{
    const auto wear = [](uint8_t shows, uint32_t model, uint32_t& id) {
        if (!shows)
            id = 0;
        else if (model)
            id = model;
        return shows && model;
    };
    if (fashion.ClothModelID)
        record.ClothesID = fashion.ClothModelID;
    if (fashion.ClothModelID && fashion.ShadowID)
        record.ShadowID = fashion.ShadowID;
    if (!fashion.HairShow)
        record.HairStyle = 0;
    if (wear(fashion.WeaponsShow, fashion.WeapModelID, record.WeaponID))
        record.WeaponSize = 100;
    if (wear(fashion.WingShow, fashion.WingModelID, record.WingsID))
        record.WingSize = 100;
    if (fashion.HatShow && fashion.HatID)
        record.HairStyle = fashion.HatID;
    wear(fashion.SheildShow, fashion.SheildID, record.ShieldID);
    record.UseXPAttacAction = fashion.UseXPAction;
}

} // namespace

void CRoleProperty::Clear()
{
    Property.fill(0);
    Property64.fill(0);
}

void CRoleProperty::UpdataAppearData(const CRoleProperty& other)
{
    ClothesID = other.ClothesID;
    HairStyle = other.HairStyle;
    HairColor = other.HairColor;
    WeaponID = other.WeaponID;
    WingsID = other.WingsID;
    ShieldID = other.ShieldID;
    MountID = other.MountID;
    MountItemID = other.MountItemID;
    MagicWeapID = other.MagicWeapID;
    ShadowID = other.ShadowID;
    Property[role_gender] = other.Property[role_gender];
    Property[role_job] = other.Property[role_job];
    roleName = other.roleName;
    IsLeftWeapon = other.IsLeftWeapon;
}

uint16_t CRoleProperty::GetHairModel(int gender, uint32_t style)
{
    return uint16_t(style + (gender == gender_male ? kMan : kWoman).hair);
}

void CRoleProperty::ConvertPropertyByDB(CRoleProperty& record)
{
    const bool isMan = record.Gender() == gender_male;
    const Wardrobe& wardrobe = isMan ? kMan : kWoman;
    record.UseXPAttacAction = record.WeaponSize = record.MountSize = record.UseSameWeapon = 0;

    const ItemDB* const clothes = Item(record.ClothesID);
    const FashionDB* const fashion =
        clothes && clothes->FashionId ? FashionDBMgr::Instance().Get(clothes->FashionId) : nullptr;
    record.ClothesID = clothes ? clothes->*wardrobe.avatar : RoleDataManager::Instance().BareBody(isMan);
    if (clothes && !isMan)
        record.ShadowID = clothes->*wardrobe.shadow;

    const ItemDB* const weapon = Item(record.WeaponID);
    record.WeaponID = weapon ? weapon->*wardrobe.avatar : 0;
    if (weapon) {
        record.WeaponSize = weapon->ModelScale;
        record.IsLeftWeapon = weapon->WeaponType == kLeftHand;
        record.UseSameWeapon = !isMan && weapon->AvatarMan == weapon->AvatarWomen;
    }

    const ItemDB* const mount = Item(record.MountItemID);
    record.MountID = mount ? mount->*wardrobe.avatar : 0;
    record.MountShadowID = mount ? mount->*wardrobe.shadow : 0;
    record.MountSize = mount ? mount->ModelScale : 0;

    if (const ItemDB* const wings = Item(record.WingsID)) {
        record.WingsID = wings->*wardrobe.wings;
        record.WingSize = wings->ModelScale;
    } else if (clothes && clothes->*wardrobe.clothWings) {
        record.WingsID = clothes->*wardrobe.clothWings;
        record.WingSize = clothes->ModelScale;
    }
    if (const ItemDB* const shield = Item(record.ShieldID))
        record.ShieldID = shield->*wardrobe.avatar;

    PutOnHair(record, wardrobe);
    const ItemDB* const held = Item(record.WeaponItemID);
    record.ManWeaponID = held ? held->AvatarMan : 0;
    record.WManWeaponID = held ? held->AvatarWomen : 0;
    if (fashion)
        PutOnFashion(record, *fashion);
}
