// The numbers and looks of roles, one change at a time.
#include "game/base/not_built.h"
#include "game/handlers/role_handlers.h"
#include "game/handlers/shortcuts.h"
#include "game/platform/sdk_delegate.h"
#include "game/protocol/appearance_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/script_messages.h"
#include "game/protocol/tunnel.h"
#include "game/roles/role_data.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_sounds.h"
#include "game/session/game_status.h"
#include "game/skills/magic_manager.h"
#include "game/util/guid_utility.h"

#include "ClientGS.pb.h"

#include <algorithm>

namespace {

using namespace protocol;

// ---- Attributes

void OnRecv_RoleAttrNtf(RoleAttrNtf64& ntf)
{
    const bool isHero = ntf.role_guid && ntf.role_guid == Roles().GetPlayerHeroGUID();
    const bool isSelf = ntf.role_guid == Roles().GetPlayerSelfID();
    Role* const role = isHero                                    ? Roles().GetPlayerHero()
                       : GUIDUtility::IS_NPC_GUID(ntf.role_guid) ? nullptr
                                                                 : Roles().FindRole(ntf.role_guid);
    if (role)
        RoleData::ConvertData2Client(*role, ntf, true);
    if (isSelf && std::ranges::count(ntf.attr_name, u16(role_level)))
        SDKDelegate::Instance().UpdateRole();
    if (isSelf || isHero)
        RoleData::PropertyChanged(isHero);
}

void OnRecv_RoleAttrExtNtf(RoleAttrExtNtf& ntf)
{
    const bool isHero = ntf.player_guid && ntf.player_guid == Roles().GetPlayerHeroGUID();
    const bool isSelf = ntf.player_guid == Roles().GetPlayerSelfID();
    Role* role = Roles().GetPlayerSelf();
    if (isHero)
        role = Roles().GetPlayerHero();
    else if (!isSelf)
        role = Roles().GetMonster(ntf.player_guid, false);
    if (!role)
        return;
    for (size_t i = 0; i < std::min(ntf.attr_name.size(), ntf.attr_value.size()); ++i) {
        const bool isKept = ntf.attr_name[i] < role_attr_ext_max;
        const bool isMoney = ntf.attr_name[i] == role_gold || ntf.attr_name[i] == role_bind_gold;
        if (isSelf && isMoney && !GameStatus::Instance().m_WaitPlayerSelfAppear &&
            role->m_RoleProperty.Property64[ntf.attr_name[i]] != ntf.attr_value[i])
            RoleSounds::PlayItemSound(*role, RoleSounds::GoldChange, nullptr);
        if (isKept)
            role->m_RoleProperty.Property64[ntf.attr_name[i]] = ntf.attr_value[i];
        if (isKept || isHero)
            TellScripts(LUA_EVENT_PROPERTYDATA64, ntf.player_guid, ntf.attr_name[i], ntf.attr_value[i]);
    }
    if (isSelf || isHero)
        RoleData::PropertyChanged(isHero);
}

void OnRecv_RoleAttrExtRefNtf(RoleAttrExtRefNtf& ntf)
{
    if (ntf.attr_value != 0)
        TellScripts(IsForHero() ? LUA_EVENT_HEROATTREXTREF : LUA_EVENT_PLAYERATTREXTREF, ntf.attr_value,
                    int(ntf.attr_name), ntf.attr_value >= 1 ? 1 : -1);
}

void OnRecv_LevelUpNtf(LevelUpNtf& ntf)
{
    Role* const role = Roles().FindRole(ntf.player_guid);
    if (!role)
        return;
    if (role->IsMonster())
        static_cast<Monster*>(role)->m_MonsterLevel = ntf.level;
    constexpr int32_t kRises = 100000430; // effect
    if (role->IsPlayer())
        Managers::Magic()->AddMagicToRole(kRises, role);
    if (role->IsPlayerSelf())
        TellScripts(LUA_EVENT_ONPLAYLEVELUP, ntf.level);
}

// ---- Looks

void OnRecv_RoleAppNtf2(RoleAppNtf2& ntf)
{
    auto* const role = IsForHero() ? nullptr : dynamic_cast<Player*>(Roles().FindRole(ntf.player_guid));
    if (!role)
        return;
    CRoleProperty& record = role->m_RoleProperty;
    record.HairStyle = ntf.hair;
    record.HairColor = ntf.hair_color;
    record.WeaponID = record.WeaponItemID = ntf.weapon;
    record.ClothesID = ntf.body;
    record.WingsID = ntf.wings;
    record.MountItemID = ntf.mount;
    record.WeaponEffect = ntf.weapon_effect;
    record.MountEffect = ntf.mount_effect;
    record.BodyEffect = ntf.body_effect;
    record.MagicWeapID = ntf.amulet;
    record.ShieldID = 0;
    for (const EQUIP_INFO& worn : ntf.equips) {
        if (worn.site == site_weapon)
            record.Property[role_fashion_weapon_switch] = worn.id != ntf.weapon;
        else if (worn.site == site_armor)
            record.Property[role_fashion_switch] = worn.id != ntf.body;
        else if (worn.site == site_shield)
            record.ShieldID = worn.id;
    }
    CRoleProperty::ConvertPropertyByDB(record);
    role->OnRideHorseNtf(ntf.mount != 0);
    role->SetMagicWeaponID(ntf.amulet);
    role->RefreshAvatarList();
}

template <class Ntf, bool RoleDataManager::FashionSwitches::* Switch>
void OnRecv_FashionNtf(Ntf& ntf)
{
    RoleDataManager& settings = RoleDataManager::Instance();
    (IsForHero() ? settings.m_HeroFashion : settings.m_OwnFashion).*Switch = ntf.enable == 1;
}

// What another player wears, as the player asked.
void OnRecv_PlayerQueryNtf(PlayerQueryNtf64& ntf)
{
    if (Player* const self = Roles().GetPlayerSelf(); self && ntf.player_guid == self->DBID) {
        self->m_RoleProperty.family_title = ntf.family_title;
        return RoleData::PropertyChanged(false);
    }
    RoleData::ShowEquipment(ntf);
    if (ntf.player_guid != Roles().GetPlayerHeroGUID())
        TellScripts(LUA_EVENT_OTHERROLEDATA, int(ntf.gender), ntf.name, ntf.level, int(ntf.job), ntf.family_name);
}

void OnRecv_RideNtf(RideNtf& ntf)
{
    if (Player* const self = Roles().GetPlayerSelf())
        self->OnRideHorseNtf(ntf.enable != 0);
}

void OnRecv_ObjCustomNtf(ObjCustomNtf& ntf)
{
    RoleData::ParseCustomData(ntf.info, ntf.obj_guid, IsForHero());
}

void OnRecv_PlayerCustomAck(PlayerCustomAck& ack)
{
    if (const uint64_t role = IsForHero() ? Roles().GetPlayerHeroGUID() : Roles().GetPlayerSelfID())
        RoleData::ParseCustomData(ack.info, role, IsForHero());
}

// Roles that a script asked for.
void OnRecv_BatchRoleInfoAck(const pb::ClientGS::BatchRoleInfoAck& ack)
{
    if (ack.tag() != 0) // others ask with other ones
        return;
    LuaTable roles = LuaTable::New(ack.role_list_size());
    for (int i = 0; i < ack.role_list_size(); ++i) {
        const pb::ClientGS::ROLE_INFO& role = ack.role_list(i);
        LuaTable row = LuaTable::New();
        row.Set(2, role.name());
        row.Set(5, role.level());
        row.Set(6, role.job());
        row.Set(7, role.gender());
        row.Set(8, role.family());
        row.Set(9, role.members_num());
        roles.Set(i + 1, row);
    }
    LuaTable all = LuaTable::New(1);
    all.Set(1, roles);
    LuaManager::Instance().SetLuaParam(all);
    LuaManager::CallFunction(ack.param());
}

} // namespace

void HandleRoleDataMessages()
{
    Handlers::On<RoleAttrNtf64>(OnRecv_RoleAttrNtf);
    Handlers::On<RoleAttrExtNtf>(OnRecv_RoleAttrExtNtf);
    Handlers::On<RoleAttrExtRefNtf>(OnRecv_RoleAttrExtRefNtf);
    Handlers::On<LevelUpNtf>(OnRecv_LevelUpNtf);
    Handlers::On<RoleAppNtf2>(OnRecv_RoleAppNtf2);
    Handlers::On<FashionNtf>(OnRecv_FashionNtf<FashionNtf, &RoleDataManager::FashionSwitches::clothes>);
    Handlers::On<FashionWeaponNtf>(OnRecv_FashionNtf<FashionWeaponNtf, &RoleDataManager::FashionSwitches::weapon>);
    Handlers::On<PlayerQueryNtf64>(OnRecv_PlayerQueryNtf);
    Handlers::On<RideNtf>(OnRecv_RideNtf);
    Handlers::On<ObjCustomNtf>(OnRecv_ObjCustomNtf);
    Handlers::On<PlayerCustomAck>(OnRecv_PlayerCustomAck);
    Tunnel::On<pb::ClientGS::BatchRoleInfoAck>(OnRecv_BatchRoleInfoAck);
}
