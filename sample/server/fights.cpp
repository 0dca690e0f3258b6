// What roles do to the creatures of the town, and these to them: spells with their costs and rests, charges, wounds,
// death and the way back to life. The skills' table says what each costs and how far it reaches.
#include "sample/server/quests.h"
#include "sample/server/town.h"

#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/skill_messages.h"

#include <algorithm>
#include <unordered_map>

namespace sample {
namespace {

using namespace protocol;

constexpr u16 kBlow = 25, kFireLink = 59, kMining = 68;
constexpr int kAllowance = 250; // milliseconds that a request may be early: the line is uneven

struct Fighter {
    std::unordered_map<u16, int64_t> restsUntil; // by skill
    std::unordered_map<u16, int> charges;        // by link
    int64_t recoversAt = 0;
};

struct Spell {
    u16 id, idx;
    int x, y;
    u64 target;
};

// None on another map.
Market* MarketOf(Client& client)
{
    auto& market = client.Server().Get<Town>().market;
    return market && client.Get<Visitor>().map == Market::kMap ? &*market : nullptr;
}

void TellHealth(Client& client)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    TellAttributes(client,
                   {{role_hp, look.hp}, {role_max_hp, look.max_hp}, {role_mp, look.mp}, {role_max_mp, look.max_mp}});
}

// Why the role can't cast it now; empty when it can.
std::string Fault(Client& client, const SkillDB& skill)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    if (look.hp <= 0)
        return "你已经倒下了";
    if (skill.CostAtt1 == role_mp && look.mp < skill.CostAttValue1)
        return "法力不足";
    const auto rest = client.Get<Fighter>().restsUntil.find(skill.Id);
    if (rest != client.Get<Fighter>().restsUntil.end() && Now() + kAllowance < rest->second)
        return skill.Name + "还没有准备好";
    return {};
}

void Answer(Client& client, const Spell& spell, const std::string& fault)
{
    SpellAck ack;
    ack.id = spell.id;
    ack.idx = spell.idx;
    ack.ecode = fault.empty() ? 0 : 1;
    ack.detail = fault;
    client.Send(ack);
}

void Heal(Client& client, i64 health, i64 mana)
{
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    if (look.hp <= 0)
        return;
    look.hp = std::min<i64>(look.hp + health, look.max_hp);
    look.mp = std::min<i64>(look.mp + mana, look.max_mp);
    TellHealth(client);
}

int DamageOf(const PlayerAppearNtf64& look, const SkillDB& skill)
{
    return int(10 + look.level * 2 + (skill.CommonAttack ? 0 : 8 + 4 * skill.Level) + look.hp % 7);
}

void Cast(Client& client, const Spell& spell)
{
    const SkillDB* const skill = SkillDBMgr::Instance().Get(spell.id);
    Market* const market = MarketOf(client);
    if (!skill)
        return Answer(client, spell, "没有这个技能");
    int& charges = client.Get<Fighter>().charges[skill->Linkage];
    const bool isCharged = charges > 0 && spell.target != client.Get<Visitor>().look.player_guid;
    if (isCharged) { // paid for already
        --charges;
        SpellFireNtf spent;
        spent.linkage = skill->Linkage;
        spent.type = 1;
        client.Send(spent);
    } else if (const std::string fault = Fault(client, *skill); !fault.empty())
        return Answer(client, spell, fault);
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    Fighter& fighter = client.Get<Fighter>();
    if (!isCharged && skill->CostAtt1 == role_mp && skill->CostAttValue1 > 0) {
        look.mp -= skill->CostAttValue1;
        TellHealth(client);
    }
    if (spell.id != kBlow && !isCharged)
        fighter.restsUntil[spell.id] = Now() + skill->CD;
    Answer(client, spell, {});

    const bool isCharge = (skill->Linkage == kFireLink || skill->IsNewStoreSkill) && spell.target == look.player_guid;
    if (isCharge) { // for a later strike
        ++charges;
        SpellFireNtf fire;
        fire.linkage = skill->Linkage;
        client.Send(fire);
        return;
    }
    if (skill->Type == skill_type_restore)
        return Heal(client, 40 + 10 * i64(skill->Level), 0);

    const int reach = std::max<int>(skill->MaxCastDistance, 1) + 1; // the target may have gone on
    const int width = skill->MaxTarget > 1 ? std::max<int>(1, skill->ShapeParam1 / 2) : 0;
    std::vector<u64> hit, near;
    if (market) {
        hit = market->CreaturesAround(spell.x, spell.y, width);
        near = market->CreaturesAround(int(look.dst_x), int(look.dst_y), reach);
    }
    const auto isFar = [&](u64 creature) { return std::ranges::count(near, creature) == 0; };
    if (spell.target && spell.target != look.player_guid && std::ranges::count(hit, spell.target) == 0)
        hit.insert(hit.begin(), spell.target);
    std::erase_if(hit, isFar);
    hit.resize(std::min<size_t>(hit.size(), std::max<size_t>(skill->MaxTarget, 1)));

    SpellNtf told;
    told.actor = look.player_guid;
    told.id = spell.id;
    told.target_x = u16(spell.x);
    told.target_y = u16(spell.y);
    told.targets = hit;
    TellHere(client, told);
    for (const u64 creature : hit) {
        const std::vector<AnyMessage> seen =
            market->Hit(look.player_guid, look.name, spell.id, creature, DamageOf(look, *skill));
        for (const AnyMessage& message : seen)
            if (message.As<ObjDieNtf>())
                Quests::Killed(client, market->KindOf(creature));
        TellAll(client.Server(), seen);
    }
}

void OnSpellGrid(Client& client, const SpellGrid& request)
{
    if (request.id != kMining)
        Cast(client, {request.id, request.idx, request.target_x, request.target_y, request.ref_target});
}

void OnSpellTarget(Client& client, const SpellTarget& request)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    Cast(client, {request.id, request.idx, look.dst_x, look.dst_y, request.target});
}

void OnSwitch(Client& client, const SkillSwitch& request)
{
    client.Send(SkillSwitchAck{request.id, request.active});
}

void OnRide(Client& client, const RideReq& request)
{
    constexpr u16 kEgret = 118;
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    look.mount = request.enable ? kEgret : u16(0);
    RoleAppNtf2 change;
    change.player_guid = look.player_guid;
    change.hair = look.hair;
    change.body = look.body;
    change.weapon = look.weapon;
    change.mount = look.mount;
    TellHere(client, change);
    client.Send(RideNtf{request.enable});
}

// On the spot, or in the middle of the town.
void OnRelive(Client& client, const PlayerReliveReq& request)
{
    enum { OnTheSpot = 1, InTown };
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    if (look.hp > 0)
        return;
    look.hp = request.relive_type == OnTheSpot ? look.max_hp / 2 : look.max_hp;
    look.mp = look.max_mp;
    if (request.relive_type == InTown && client.Get<Visitor>().map == Market::kMap) {
        look.dst_x = 60;
        look.dst_y = 53;
    }
    TellHere(client, look);
    TellHealth(client);
}

void OnLives(GameServer& server)
{
    constexpr int kRecovery = 3000; // milliseconds
    for (const auto& client : server.Clients())
        if (client->IsInWorld() && MarketOf(*client) && Now() >= client->Get<Fighter>().recoversAt) {
            client->Get<Fighter>().recoversAt = Now() + kRecovery;
            const PlayerAppearNtf64& look = client->Get<Visitor>().look;
            if (look.hp > 0 && (look.hp < look.max_hp || look.mp < look.max_mp))
                Heal(*client, 3, 4);
        }
}

const Enter s_fights{{
    .inWorld = {On(OnSpellGrid), On(OnSpellTarget), On(OnSwitch), On(OnRide), On(OnRelive)},
    .lives = OnLives,
}};

} // namespace

void OnDrink(Client& client, const ItemDB& potion)
{
    Heal(client, potion.HP, potion.MP);
}

void OnBite(GameServer& server, const Market::Bite& bite)
{
    for (const auto& client : server.Clients()) {
        PlayerAppearNtf64& look = client->Get<Visitor>().look;
        if (!client->IsInWorld() || look.player_guid != bite.visitor || look.hp <= 0)
            continue;
        AttrShowNtfEx64 hit;
        hit.actor = bite.creature;
        hit.skill_id = kBlow;
        hit.target = look.player_guid;
        hit.target_hp_ref = -std::min<i64>(look.hp, bite.damage);
        hit.target_hp = look.hp += hit.target_hp_ref;
        hit.target_mp = look.mp;
        TellHere(*client, hit);
        if (look.hp > 0)
            continue;
        ObjDieNtf death;
        death.die_guid = look.player_guid;
        death.kill_guid = bite.creature;
        TellHere(*client, death);
    }
}

} // namespace sample
