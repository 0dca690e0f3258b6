#include "sample/server/growth.h"

#include "game/data/growth_tables.h"
#include "game/data/item_tables.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/item_extension.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/util/guid_utility.h"
#include "sample/server/accounts.h"
#include "sample/server/players.h"
#include "sample/server/quests.h"
#include "sample/server/things.h"
#include "sample/server/town.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
RECORD(SampleGrowth, (i64, experience))
RECORD(SamplePoints, (u8, isGiven)(i64, free)(i64, spent, 7))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

constexpr u32 kHighest = 60;

using Numbers = std::map<int, i64>;

// What a level and a worn thing give alike.
template <class Row>
void Add(Numbers& numbers, const Row& row)
{
    numbers[role_max_hp] += row.HP;
    numbers[role_max_mp] += row.MP;
    numbers[role_max_phy_atk] += row.MaxPhyAtk;
    numbers[role_min_phy_atk] += row.MinPhyAtk;
    numbers[role_max_mag_atk] += row.MaxMagAtk;
    numbers[role_min_mag_atk] += row.MinMagAtk;
    numbers[role_max_tao_atk] += row.MaxTaoAtk;
    numbers[role_min_tao_atk] += row.MinTaoAtk;
    numbers[role_max_phy_def] += row.MaxPhyDef;
    numbers[role_min_phy_def] += row.MinPhyDef;
    numbers[role_max_mag_def] += row.MaxMagDef;
    numbers[role_min_mag_def] += row.MinMagDef;
    numbers[role_hit] += row.Hit;
    numbers[role_miss] += row.Miss;
}

// False when there is no such level.
template <class Table>
bool AddLevel(Numbers& numbers, const Table& table, const PlayerAppearNtf64& look)
{
    const auto* const row = table.Get(u32(look.level), u8(look.job));
    if (!row)
        return false;
    Add(numbers, *row);
    numbers[role_max_brawn] = row->Brawn;
    numbers[role_max_weight] = row->Weight;
    numbers[role_max_equip_weight] = row->EquipWeight;
    numbers[role_hp_rec] = row->HPRec;
    numbers[role_mp_rec] = row->MPRec;
    numbers[role_poison_rec] = row->Poison;
    return true;
}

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

// ---- Points: some for a start, and more with each level.

constexpr i64 kFirstPoints = 30, kPointsOfLevel = 5;

// What each of them raises, in the order of the window and its message, and by how much.
constexpr std::pair<role_attr, i64> kRaises[] = {{role_max_hp, 5},      {role_max_mp, 5},      {role_max_phy_atk, 1},
                                                 {role_max_mag_atk, 1}, {role_max_tao_atk, 1}, {role_max_phy_def, 1},
                                                 {role_max_mag_def, 1}};

void TellPoints(Client& client)
{
    const SamplePoints& points = client.OfRole<SamplePoints>();
    std::map<int, i64> told = {{role_point, points.free}};
    for (size_t i = 0; i < points.spent.size(); ++i)
        told[role_point_hp + int(i)] = points.spent[i];
    TellAttributes(client, told);
}

void OnPoints(Client& client, const RoleAddPointEx& request)
{
    SamplePoints& points = client.OfRole<SamplePoints>();
    const i32 more[] = {request.hp,      request.mp,      request.phy_atk, request.mag_atk,
                        request.tao_atk, request.phy_def, request.mag_def};
    i64 sum = 0;
    for (const i32 one : more)
        sum += one;
    if (sum <= points.free && std::ranges::all_of(more, [](i32 one) { return one >= 0; })) {
        points.free -= sum;
        for (size_t i = 0; i < points.spent.size(); ++i)
            points.spent[i] += more[i];
        Growth::Refresh(client);
        if (sum > 0)
            Quests::Learned(client, Quests::Points);
    }
    TellPoints(client);
}

// Points that lie idle are told after a new level, and then rarely; never while he fights.
struct Reminder {
    int64_t isDueAt = 0, foughtAt = 0;
};

constexpr int kCalm = 10'000, kRarely = 3'600'000; // milliseconds

void Remind(Client& client)
{
    Reminder& reminder = client.Get<Reminder>();
    const i64 free = client.OfRole<SamplePoints>().free;
    if (Now() < reminder.isDueAt || Now() - reminder.foughtAt < kCalm || client.Get<Visitor>().look.hp <= 0)
        return;
    reminder.isDueAt = Now() + kRarely;
    if (free > 0)
        Players::Tell(client, fmt::format("你还有 {} 点没用：菜单里点“加点”。", free));
}

void OnLives(GameServer& server)
{
    for (const auto& client : server.Clients())
        if (client->IsInWorld())
            Remind(*client);
}

// By role: what each has reached by prey alone. A line that is cut, or a new login, is no rest.
struct Hunts {
    struct Hunt {
        u32 levels = 0;
        int64_t lastPreyAt = 0;
    };
    std::map<u64, Hunt> of;
};

void OnEnters(Client& client)
{
    if (int64_t& isDueAt = client.Get<Reminder>().isDueAt; isDueAt == 0)
        isDueAt = Now() + kRarely;
    if (SamplePoints& points = client.OfRole<SamplePoints>(); !points.isGiven)
        points = {.isGiven = 1, .free = kFirstPoints};
    TellPoints(client);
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

// On what he wears for it; 0 is on foot.
void Ride(Client& client, u16 mount)
{
    constexpr u16 kOnFoot = 300, kRiding = 220; // milliseconds for a tile
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    look.mount = mount;
    look.move_speed = mount ? kRiding : kOnFoot;
    TellLook(client);
    RoleAttrNtf64 speed;
    speed.role_guid = look.player_guid;
    speed.attr_name = {role_move_speed};
    speed.attr_value = {look.move_speed};
    TellHere(client, speed);
    client.Send(RideNtf{u8(mount != 0)});
}

void OnRide(Client& client, const RideReq& request)
{
    if (client.Get<Visitor>().look.hp <= 0)
        return; // the dead stay as they fell
    const ITEM_INFO_64* const mount = Belongings::At(client, site_mount);
    if (request.enable && !mount)
        return Players::Tell(client, "先穿上一只坐骑，才骑得起来。");
    Ride(client, request.enable ? mount->id : u16(0));
    if (request.enable)
        Quests::Learned(client, Quests::Riding);
}

// Who fights without a pause needs the smith after an hour or two.
template <Declared T>
void OnSpell(Client& client, const T&)
{
    client.Get<Reminder>().foughtAt = Now();
    Belongings::WearOut(client, site_weapon);
    Belongings::WearOut(client, site_armor);
}

const Enter s_growth{{
    .inWorld = {On(OnRide), On(OnPoints), On(OnSpell<SpellGrid>), On(OnSpell<SpellTarget>)},
    .enters = OnEnters,
    .lives = OnLives,
}};

} // namespace

void Growth::Refresh(Client& client)
{
    Visitor& visitor = client.Get<Visitor>();
    PlayerAppearNtf64& look = visitor.look;
    const bool isHero = GUIDUtility::IS_DUMMY_GUID(client.session->role);
    Numbers values{{role_level, look.level},
                   {role_job, look.job},
                   {role_move_speed, look.move_speed},
                   {role_attack_speed, look.attack_speed}};
    if (look.player_guid == 0 ||
        !(isHero ? AddLevel(values, HeroDBMgr::Instance(), look) : AddLevel(values, RoleDBMgr::Instance(), look)))
        return;
    const u16 style = look.gender == gender_male ? 2 : 1; // as in the portraits
    u16 weapon = 0, body = 0, hair = style;
    for (const ITEM_INFO_64* const thing : Belongings::Worn(client)) {
        const bool isBroken = thing->durability == 0 && thing->max_durability > 0;
        if (const ItemDB* const row = ItemDBMgr::Instance().Get(thing->id)) {
            if (!isBroken)
                Add(values, *row);
            values[role_equip_weight] += row->SelfWeight;
        }
        if (Equip64 equip; !isBroken && ReadExtension(*thing, equip)) { // what the forge has made of it
            values[equip.RefineData.attr_name] += equip.RefineData.attr_value;
            for (const Property64& found : equip.Identifies)
                values[found.attr_name] += found.attr_value;
        }
        if (thing->site == site_weapon)
            weapon = thing->id;
        else if (thing->site == site_armor)
            body = thing->id;
        else if (thing->site == site_hat)
            hair = thing->id; // above all numbers of styles
    }
    values[role_hair] = style; // below the hat
    for (size_t i = 0; i < std::size(kRaises) && !isHero; ++i)
        values[kRaises[i].first] += kRaises[i].second * client.OfRole<SamplePoints>().spent[i];
    const role_attr attack = AttackOf(look.job);
    visitor.attack = {int(values[attack + 1]), int(values[attack])};
    visitor.defence = {int(values[role_min_phy_def]), int(values[role_max_phy_def])};
    visitor.accuracy = int(values[role_hit]);
    visitor.dodge = int(values[role_miss]);
    look.max_hp = values[role_max_hp];
    look.max_mp = values[role_max_mp];
    values[role_hp] = look.hp = std::min(look.hp, look.max_hp);
    values[role_mp] = look.mp = std::min(look.mp, look.max_mp);
    TellAttributes(client, values);
    TellHealth(client);
    if (!isHero)
        TellExperience(client);
    if (look.mount && !Belongings::At(client, site_mount))
        Ride(client, 0); // he has taken it off
    if (look.weapon == weapon && look.body == body && look.hair == hair)
        return;
    look.weapon = weapon;
    look.body = body;
    look.hair = hair;
    TellLook(client);
}

int64_t Growth::MostWeight(Client& client)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    const RoleDB* const row = RoleDBMgr::Instance().Get(look.level, look.job);
    return row ? row->Weight : INT64_MAX;
}

// May lift the role to its next level.
static void Learn(Client& client, int64_t experience)
{
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    i64& own = client.OfRole<SampleGrowth>().experience;
    const u32 before = look.level;
    if (before >= kHighest)
        return;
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
    if (look.level == kHighest)
        own = 0;
    client.OfRole<SamplePoints>().free += kPointsOfLevel * i64(look.level - before);
    TellPoints(client);
    client.Get<Reminder>().isDueAt = Now() + kCalm;
    Players::Tell(client, fmt::format("你升到了 {} 级。", look.level));
    for (ROLE_BRIEF_INFO& role : client.OfAccount<SampleAccount>().roles)
        if (role.guid == client.session->role)
            role.level = decltype(role.level)(look.level);
    Growth::Refresh(client);
    if (look.hp > 0) { // the dead still have to get up
        look.hp = look.max_hp;
        look.mp = look.max_mp;
        TellHealth(client);
    }
    RoleAttrNtf64 level;
    level.role_guid = look.player_guid;
    level.attr_name = {role_level};
    level.attr_value = {look.level};
    TellHere(client, level);
    LevelUpNtf up;
    up.player_guid = look.player_guid;
    up.level = i32(look.level);
    TellHere(client, up);
}

void Growth::Gain(Client& client, int64_t experience)
{
    client.Server().Get<Hunts>().of.erase(client.session->role);
    Learn(client, experience);
}

void Growth::Hunted(Client& client, int64_t experience)
{
    constexpr int64_t kRest = 10 * 60'000; // milliseconds
    constexpr double kStillLearns = 0.6;   // of what he did a level earlier
    Hunts::Hunt& hunt = client.Server().Get<Hunts>().of[client.session->role];
    if (Now() - std::exchange(hunt.lastPreyAt, Now()) >= kRest)
        hunt.levels = 0;
    const u32& level = client.Get<Visitor>().look.level;
    const u32 before = level;
    Learn(client, std::max(int64_t(double(experience) * std::pow(kStillLearns, hunt.levels)), int64_t(1)));
    const bool knows = hunt.levels > 1;
    hunt.levels += level - before;
    if (!knows && hunt.levels > 1)
        Players::Tell(client, "只靠打猎，学到的越来越少。交个任务，或者歇一阵再来，又会多起来。");
}

} // namespace sample
