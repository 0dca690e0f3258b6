#include "sample/server/growth.h"

#include "game/data/growth_tables.h"
#include "game/data/item_tables.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/role_messages.h"
#include "sample/server/accounts.h"
#include "sample/server/things.h"
#include "sample/server/town.h"

#include <algorithm>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
RECORD(SampleGrowth, (i64, experience))
}

namespace sample {
namespace {

using namespace protocol;

constexpr u32 kHighest = 60;

// What a level and a worn thing give.
constexpr struct {
    role_attr attribute;
    u32 RoleDB::*ofLevel;
    i64 ItemDB::*ofThing;
} kValues[] = {
    {role_max_hp, &RoleDB::HP, &ItemDB::HP},
    {role_max_mp, &RoleDB::MP, &ItemDB::MP},
    {role_max_phy_def, &RoleDB::MaxPhyDef, &ItemDB::MaxPhyDef},
    {role_min_phy_def, &RoleDB::MinPhyDef, &ItemDB::MinPhyDef},
    {role_max_mag_def, &RoleDB::MaxMagDef, &ItemDB::MaxMagDef},
    {role_min_mag_def, &RoleDB::MinMagDef, &ItemDB::MinMagDef},
    {role_max_phy_atk, &RoleDB::MaxPhyAtk, &ItemDB::MaxPhyAtk},
    {role_min_phy_atk, &RoleDB::MinPhyAtk, &ItemDB::MinPhyAtk},
    {role_max_mag_atk, &RoleDB::MaxMagAtk, &ItemDB::MaxMagAtk},
    {role_min_mag_atk, &RoleDB::MinMagAtk, &ItemDB::MinMagAtk},
    {role_max_tao_atk, &RoleDB::MaxTaoAtk, &ItemDB::MaxTaoAtk},
    {role_min_tao_atk, &RoleDB::MinTaoAtk, &ItemDB::MinTaoAtk},
};

// A warrior strikes with his arm, the others with what they know.
role_attr AttackOf(u8 job)
{
    return job == job_mage ? role_max_mag_atk : job == job_tao ? role_max_tao_atk : role_max_phy_atk;
}

void TellExperience(Client& client)
{
    RoleAttrExtNtf ntf;
    ntf.player_guid = client.session->role;
    ntf.attr_name = {role_exp};
    ntf.attr_value = {client.OfRole<SampleGrowth>().experience};
    client.Send(ntf);
}

void TellLook(Client& client)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    RoleAppNtf2 change;
    change.player_guid = look.player_guid;
    change.hair = look.hair;
    change.body = look.body;
    change.weapon = look.weapon;
    change.mount = look.mount;
    TellHere(client, change);
}

void OnRide(Client& client, const RideReq& request)
{
    constexpr u16 kEgret = 118;
    client.Get<Visitor>().look.mount = request.enable ? kEgret : u16(0);
    TellLook(client);
    client.Send(RideNtf{request.enable});
}

const Enter s_growth{{.inWorld = {On(OnRide)}}};

} // namespace

void Growth::Refresh(Client& client)
{
    Visitor& visitor = client.Get<Visitor>();
    PlayerAppearNtf64& look = visitor.look;
    const RoleDB* const level = RoleDBMgr::Instance().Get(look.level, look.job);
    if (!level)
        return;
    u16 weapon = 0, body = 0;
    std::map<int, i64> values{{role_level, look.level},
                              {role_job, look.job},
                              {role_hit, level->Hit},
                              {role_miss, level->Miss},
                              {role_move_speed, look.move_speed},
                              {role_attack_speed, look.attack_speed}};
    for (const auto& value : kValues)
        values[value.attribute] = level->*value.ofLevel;
    for (const ITEM_INFO_64* const thing : Belongings::Worn(client)) {
        if (const ItemDB* const row = ItemDBMgr::Instance().Get(thing->id))
            for (const auto& value : kValues)
                values[value.attribute] += row->*value.ofThing;
        if (thing->site == site_weapon)
            weapon = thing->id;
        else if (thing->site == site_armor)
            body = thing->id;
    }
    const role_attr attack = AttackOf(look.job);
    visitor.attack = {int(values[attack + 1]), int(values[attack])};
    visitor.defence = {int(values[role_min_phy_def]), int(values[role_max_phy_def])};
    look.max_hp = values[role_max_hp];
    look.max_mp = values[role_max_mp];
    values[role_hp] = look.hp = std::min(look.hp, look.max_hp);
    values[role_mp] = look.mp = std::min(look.mp, look.max_mp);
    TellAttributes(client, values);
    TellExperience(client);
    if (std::exchange(look.weapon, weapon) != weapon || std::exchange(look.body, body) != body)
        TellLook(client);
}

void Growth::Gain(Client& client, int64_t experience)
{
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    i64& own = client.OfRole<SampleGrowth>().experience;
    const u32 before = look.level;
    own += experience;
    client.Send(RoleAttrExtRefNtf{role_exp, experience});
    while (look.level < kHighest) {
        const RoleDB* const level = RoleDBMgr::Instance().Get(look.level, look.job);
        if (!level || own < i64(level->UpgradeExp))
            break;
        own -= i64(level->UpgradeExp);
        ++look.level;
    }
    if (look.level == before)
        return TellExperience(client);
    for (ROLE_BRIEF_INFO& role : client.OfAccount<SampleAccount>().roles)
        if (role.guid == client.session->role)
            role.level = decltype(role.level)(look.level);
    Refresh(client);
    look.hp = look.max_hp;
    look.mp = look.max_mp;
    TellHealth(client);
    LevelUpNtf up;
    up.player_guid = look.player_guid;
    up.level = i32(look.level);
    TellHere(client, up);
}

} // namespace sample
