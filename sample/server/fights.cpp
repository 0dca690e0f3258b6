// What roles do to creatures and to each other: spells with their costs and rests, charges, poisons, wounds, death and
// the way back to life. The skills' table says what each costs and how far it reaches, `blows.h` what a blow does.
#include "sample/server/blows.h"
#include "sample/server/grounds.h"
#include "sample/server/players.h"
#include "sample/server/skills.h"
#include "sample/server/things.h"
#include "sample/server/town.h"

#include "engine/core/random.h"
#include "game/data/creature_tables.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/skill_messages.h"

#include <fmt/format.h>

#include <algorithm>
#include <unordered_map>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
RECORD(SampleAttackMode, (u8, mode))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;
using engine::Random;

constexpr u16 kFireLink = 59, kPoisonLink = 11, kSummonLink = 95, kMining = 68;
constexpr u8 kDead = 1;         // PlayerAppearNtf64::status
constexpr int kAllowance = 250; // milliseconds that a request may be early: the line is uneven

struct Fighter {
    std::unordered_map<u16, int64_t> restsUntil; // by skill
    std::unordered_map<u16, int> charges;        // by link
    int64_t recoversAt = 0;
    int64_t goesHomeAt = 0; // by a charm; 0 is never
    int64_t fallsAt = 0;    // the last blow is under way
    ObjDieNtf death;
};

// What someone suffers from for a while.
struct Pain {
    u64 actor, target;
    std::string map; // where it began
    u16 buff;
    int damage; // each time; 0 only marks, and below that it heals
    int64_t hurtsAt, endsAt;
};
struct Pains {
    std::vector<Pain> list;
};

struct Spell {
    u16 id, idx;
    int x, y;
    u64 target;
};

i32 Fault(Client& client, const SkillDB& skill)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    if (look.hp <= 0)
        return ERR_SKILL_ROLE_DEAD;
    if (skill.CostAtt1 == role_mp && look.mp < skill.CostAttValue1)
        return ERR_SKILL_COST_ATTR;
    const auto rest = client.Get<Fighter>().restsUntil.find(skill.Id);
    if (rest != client.Get<Fighter>().restsUntil.end() && Now() + kAllowance < rest->second)
        return ERR_SKILL_CD_CHAIN;
    if (skill.JuJuType != juju_null && !Belongings::UseCharm(client, skill.JuJuType, skill.ItemUseCount))
        return ERR_SKILL_COST_ITEM;
    return ERR_OK;
}

void Answer(Client& client, const Spell& spell, i32 fault)
{
    SpellAck ack;
    ack.id = spell.id;
    ack.idx = spell.idx;
    ack.ecode = fault;
    if (fault)
        ack.detail = CErrInfo::GetErrDesc(fault);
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

// Of a blow or a spell, before the other's armour.
int DamageOf(const Visitor& visitor, const SkillDB& skill)
{
    return 4 + int(visitor.look.level) + 2 * Blows::Roll(visitor.attack) + int(skill.DamageValue);
}

// Another role, or this one.
void Wound(Client& client, u64 actor, const std::string& name, u16 skill, int damage)
{
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    if (look.hp <= 0)
        return;
    constexpr u8 kMiss = 1;
    if (damage == 0)
        return TellHere(client, MissNtf{actor, look.player_guid, skill, kMiss});
    AttrShowNtf64 hit; // whose number waits for the blow, also at the player himself
    hit.actor = actor;
    hit.skill_id = skill;
    hit.target = look.player_guid;
    hit.target_hp_ref = -std::min<i64>(look.hp, damage);
    hit.target_hp = look.hp += hit.target_hp_ref;
    hit.target_mp = look.mp;
    TellHere(client, hit);
    if (look.hp > 0)
        return;
    look.status = kDead;
    Fighter& fighter = client.Get<Fighter>();
    fighter.fallsAt = Now() + Blows::LandsAfter(skill);
    fighter.death.die_guid = look.player_guid;
    fighter.death.kill_guid = actor;
    fighter.death.kill_name = name;
}

// None for another role, and for what isn't there any more.
const MonsterDB* KindOf(Client& client, u64 target)
{
    const LivingMap* const life = MapOf(client);
    return life ? MonsterDBMgr::Instance().Get(life->KindOf(target)) : nullptr;
}

int DodgeOf(Client& client, u64 target)
{
    Client* const other = Players::Find(client.Server(), target);
    const MonsterDB* const row = other ? nullptr : KindOf(client, target);
    return other ? other->Get<Visitor>().dodge : row ? int(row->Miss) : 0;
}

// No damage is a miss.
void Harm(Client& client, u64 target, u16 skill, int damage)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    if (Client* const other = Players::Find(client.Server(), target))
        return Wound(*other, look.player_guid, look.name, skill, Blows::Through(damage, other->Get<Visitor>().defence));
    const MonsterDB* const row = KindOf(client, target);
    if (!row)
        return;
    if (damage != 0)
        damage = std::max(Blows::Through(damage, {int(row->MinPhyDef), int(row->MaxPhyDef)}) /
                              Blows::Outmatches(*row, int(look.level)),
                          1);
    TellMap(client.Server(), client.Get<Visitor>().map,
            MapOf(client)->Hit({look.player_guid, look.player_guid, look.name}, skill, target, damage));
}

// A state's mark, with what hurts or heals behind it.
void Mark(Client& client, const BuffDB& buff, u64 target, int milliseconds, int damage)
{
    constexpr int kInterval = 2000; // milliseconds
    auto& pains = client.Server().Get<Pains>().list;
    std::erase_if(pains, [&](const Pain& pain) { return pain.target == target && pain.buff == buff.Id; });
    pains.push_back({client.session->role, target, client.Get<Visitor>().map, buff.Id, damage, Now() + kInterval,
                     Now() + milliseconds});
    BuffAddAck mark;
    mark.role_guid = target;
    mark.info.push_back({buff.Id, 1, u32(milliseconds + 999) / 1000, client.session->role});
    TellHere(client, mark);
}

void Suffer(GameServer& server)
{
    constexpr int kInterval = 2000;
    std::vector<Pain>& pains = server.Get<Pains>().list;
    for (size_t i = 0; i < pains.size(); ++i) {
        Pain& pain = pains[i];
        if (Now() >= pain.endsAt) {
            Client* const target = Players::Find(server, pain.target);
            TellOn(server, target ? target->Get<Visitor>().map : pain.map, BuffDestroyAck{pain.target, pain.buff});
            pain.endsAt = 0;
        } else if (pain.damage != 0 && Now() >= pain.hurtsAt) {
            pain.hurtsAt = Now() + kInterval;
            if (Client* const target = Players::Find(server, pain.target); target && pain.damage < 0)
                Heal(*target, -pain.damage, 0);
            else if (Client* const actor = Players::Find(server, pain.actor); actor && pain.damage > 0)
                Harm(*actor, pain.target, Blows::kPlain, pain.damage);
        }
    }
    std::erase_if(pains, [](const Pain& pain) { return pain.endsAt == 0; });
}

constexpr int kGoesOn = 1; // tiles that a target may have gone on until the request is here

// Whom it reaches: the one who was aimed at first, then those around the place.
std::vector<u64> TargetsOf(Client& client, const SkillDB& skill, const Spell& spell)
{
    const Visitor& visitor = client.Get<Visitor>();
    const int reach = std::max<int>(skill.MaxCastDistance, 1) + kGoesOn;
    const int width = skill.MaxTarget > 1 ? std::max<int>(1, skill.ShapeParam1 / 2) : 0;
    const auto isNear = [&](const PlayerAppearNtf64& look) {
        return std::max(std::abs(look.dst_x - visitor.look.dst_x), std::abs(look.dst_y - visitor.look.dst_y)) <= reach;
    };
    std::vector<u64> hit, near;
    if (LivingMap* const life = MapOf(client)) {
        hit = life->CreaturesAround(spell.x, spell.y, width);
        near = life->CreaturesAround(int(visitor.look.dst_x), int(visitor.look.dst_y), reach);
    }
    if (Client* const other = Players::Find(client.Server(), spell.target); other && other != &client)
        if (const Visitor& target = other->Get<Visitor>(); target.map == visitor.map && isNear(target.look))
            near.push_back(spell.target);
    if (spell.target && spell.target != visitor.look.player_guid && std::ranges::count(hit, spell.target) == 0)
        hit.insert(hit.begin(), spell.target);
    std::erase_if(hit, [&](u64 target) { return std::ranges::count(near, target) == 0; });
    hit.resize(std::min<size_t>(hit.size(), std::max<size_t>(skill.MaxTarget, 1)));
    return hit;
}

// He has gone on since he was chosen. Of whom nothing is known any more, nobody can say so.
bool IsTooFar(Client& client, const SkillDB& skill, u64 target)
{
    const Visitor& visitor = client.Get<Visitor>();
    std::optional<std::pair<int, int>> place = MapOf(client)->PlaceOf(target);
    if (Client* const other = Players::Find(client.Server(), target)) {
        const Visitor& there = other->Get<Visitor>();
        if (there.map != visitor.map)
            return true;
        place = {int(there.look.dst_x), int(there.look.dst_y)};
    }
    return place && std::max(std::abs(place->first - int(visitor.look.dst_x)),
                             std::abs(place->second - int(visitor.look.dst_y))) > skill.MaxCastDistance + kGoesOn;
}

// Nobody lays a hand on another role where it is safe.
bool IsProtected(Client& client, u64 target)
{
    Client* const other = target == client.session->role ? nullptr : Players::Find(client.Server(), target);
    if (!other)
        return false;
    const auto isSafe = [](const Visitor& visitor) {
        return Grounds::IsSafe(visitor.map, int(visitor.look.dst_x), int(visitor.look.dst_y));
    };
    return isSafe(other->Get<Visitor>()) || isSafe(client.Get<Visitor>());
}

// In one go to where something stands in the way, at most as far as the skill carries.
void Slide(Client& client, const SkillDB& skill, const Spell& spell)
{
    constexpr u16 kSlides = 10;
    Visitor& visitor = client.Get<Visitor>();
    PlayerAppearNtf64& look = visitor.look;
    const ServerTile from{int32_t(look.dst_x), int32_t(look.dst_y)};
    const BuffDB* const state = BuffDBMgr::Instance().Get(kSlides);
    if (!state || from == ServerTile{spell.x, spell.y})
        return;
    const Tile way =
        Direction8::GetDirectionOffset(eDirection8(Direction8::GetServerDirection(from, {spell.x, spell.y})));
    LivingMap::Place to{from.x, from.y};
    int tiles = 0;
    for (; tiles < skill.ShiftDistance; ++tiles) {
        const LivingMap::Place next{to.x + way.x, to.y - way.z};
        if (!Grounds::IsOpen(visitor.map, next.x, next.y) || !MapOf(client)->CreaturesAround(next.x, next.y, 0).empty())
            break;
        to = next;
    }
    if (tiles == 0)
        return;
    Mark(client, *state, look.player_guid, tiles * int(skill.ShiftSpeed), 0);
    TellHere(client, LivingMap::Go(look.player_guid, look, to, move_run));
}

void TakeEffect(Client& client, const SkillDB& skill, const Spell& spell);

void Cast(Client& client, const Spell& spell)
{
    const SkillDB* const skill = SkillDBMgr::Instance().Get(spell.id);
    if (!skill || !MapOf(client))
        return Answer(client, spell, ERR_SKILL_NOT_EXIST);
    Visitor& visitor = client.Get<Visitor>();
    PlayerAppearNtf64& look = visitor.look;
    const bool isOwnBlow = skill->CommonAttack && (skill->Job == 0 || skill->Job == look.job);
    if (!isOwnBlow && !Skills::Has(client, spell.id))
        return Answer(client, spell, ERR_SKILL_NOT_LEARNED);
    Fighter& fighter = client.Get<Fighter>();
    if (skill->Type != skill_type_restore && IsProtected(client, spell.target))
        return Answer(client, spell, ERR_SKILL_CANT_USE);
    if (skill->NeedTargetClient && IsTooFar(client, *skill, spell.target))
        return Answer(client, spell, ERR_SKILL_CAST_DISTANCE);
    int& charges = fighter.charges[skill->Linkage];
    const bool isCharged = charges > 0 && spell.target != look.player_guid && look.hp > 0;
    if (isCharged) { // paid for already
        --charges;
        SpellFireNtf spent;
        spent.linkage = skill->Linkage;
        spent.type = 1;
        client.Send(spent);
    } else if (const i32 fault = Fault(client, *skill)) {
        return Answer(client, spell, fault);
    }
    if (!isCharged && skill->CostAtt1 == role_mp && skill->CostAttValue1 > 0) {
        look.mp -= skill->CostAttValue1;
        TellHealth(client);
    }
    if (skill->CommonAttack) // they may come unevenly, but not more of them than an arm can strike
        fighter.restsUntil[spell.id] = std::max(fighter.restsUntil[spell.id], Now()) + skill->ClientStiffCD;
    else if (!isCharged)
        fighter.restsUntil[spell.id] = Now() + skill->CD;
    TakeEffect(client, *skill, spell);
    if (!isCharged)
        Skills::Practise(client, spell.id);
}

void TakeEffect(Client& client, const SkillDB& skill, const Spell& spell)
{
    const Visitor& visitor = client.Get<Visitor>();
    const PlayerAppearNtf64& look = visitor.look;
    if (!skill.SeverDelay)
        Answer(client, spell, ERR_OK);

    const bool isCharge = (skill.Linkage == kFireLink || skill.IsNewStoreSkill) && spell.target == look.player_guid;
    if (isCharge) { // for a later strike
        ++client.Get<Fighter>().charges[skill.Linkage];
        SpellFireNtf fire;
        fire.linkage = skill.Linkage;
        client.Send(fire);
        return;
    }
    SpellNtf told;
    told.actor = look.player_guid;
    told.id = spell.id;
    told.target_x = u16(spell.x);
    told.target_y = u16(spell.y);
    if (skill.Type == skill_type_restore) {
        Client* const other = Players::Find(client.Server(), spell.target);
        TellHere(client, told);
        return Heal(other ? *other : client, 20 + 10 * i64(skill.Level) + 2 * Blows::Roll(visitor.attack), 0);
    }
    if (skill.Linkage == kSummonLink) {
        constexpr u16 kSprite = 21;
        TellHere(client, told);
        return TellMap(
            client.Server(), visitor.map,
            MapOf(client)->Summon({look.player_guid, int(look.dst_x), int(look.dst_y)}, look.name, kSprite, 300));
    }
    if (skill.ShiftDistance) {
        TellHere(client, told);
        return Slide(client, skill, spell);
    }
    told.targets = TargetsOf(client, skill, spell);
    TellHere(client, told);
    if (skill.SeverDelay) // it goes off now, at those who were named
        Answer(client, spell, ERR_OK);
    const bool isPoison = skill.Linkage == kPoisonLink; // it only marks
    for (const u64 target : told.targets) {
        const bool hits = isPoison || !Blows::Misses(visitor.accuracy, DodgeOf(client, target));
        if (!isPoison)
            Harm(client, target, spell.id, hits ? DamageOf(visitor, skill) : 0);
        if (const BuffDB* const buff = hits ? BuffDBMgr::Instance().Get(skill.BuffId) : nullptr)
            Mark(client, *buff, target, int(buff->TimeLimit) * 1000,
                 skill.JuJuType == juju_null ? 0 : 2 + int(skill.Level) * 2);
    }
}

// Two of three times there is only stone.
void Mine(Client& client, const SpellGrid& request)
{
    constexpr u16 kTool = 1204, kOre = 308;
    const Visitor& visitor = client.Get<Visitor>();
    const Spell spell{request.id, request.idx, request.target_x, request.target_y, 0};
    const SkillDB* const skill = SkillDBMgr::Instance().Get(kMining);
    const auto worn = Belongings::Worn(client);
    const bool isNear =
        std::max(std::abs(spell.x - int(visitor.look.dst_x)), std::abs(spell.y - int(visitor.look.dst_y))) <= 1;
    if (!skill || std::ranges::none_of(worn, [](const ITEM_INFO_64* thing) { return thing->id == kTool; }))
        return Answer(client, spell, ERR_SKILL_NEED_WEAPON);
    if (!isNear || !Grounds::IsMine(visitor.map, spell.x, spell.y))
        return Answer(client, spell, ERR_SKILL_NO_TARGET);
    if (const i32 fault = Fault(client, *skill))
        return Answer(client, spell, fault);
    client.Get<Fighter>().restsUntil[kMining] = Now() + skill->CD;
    Answer(client, spell, ERR_OK);
    SpellNtf told;
    told.actor = visitor.look.player_guid;
    told.id = kMining;
    told.target_x = request.target_x;
    told.target_y = request.target_y;
    TellHere(client, told);
    if (Random::Int(1, 3) == 1)
        Belongings::Give(client, kOre, 1);
}

void OnSpellGrid(Client& client, const SpellGrid& request)
{
    if (request.id == kMining)
        return Mine(client, request);
    Cast(client, {request.id, request.idx, request.target_x, request.target_y, request.ref_target});
}

void OnSpellTarget(Client& client, const SpellTarget& request)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    Cast(client, {request.id, request.idx, look.dst_x, look.dst_y, request.target});
}

void TellAttackMode(Client& client)
{
    TellAttributes(client, {{role_atk_mode, client.OfRole<SampleAttackMode>().mode}});
}

void OnAttackMode(Client& client, const AtkModeReq& request)
{
    client.OfRole<SampleAttackMode>().mode = request.atk_mode;
    TellAttackMode(client);
}

// On the spot, or where the dead of the town get up.
void OnRelive(Client& client, const PlayerReliveReq& request)
{
    enum { OnTheSpot = 1, InTown };
    PlayerAppearNtf64& look = client.Get<Visitor>().look;
    if (look.hp > 0)
        return;
    look.hp = request.relive_type == OnTheSpot ? look.max_hp / 2 : look.max_hp;
    look.mp = look.max_mp;
    look.status = 0;
    client.Get<Fighter>().fallsAt = 0;
    if (request.relive_type == OnTheSpot) { // among those who felled him
        constexpr int kSpared = 8;          // seconds
        client.Get<Visitor>().sparedUntil = Now() + kSpared * 1000;
        Players::Tell(client, fmt::format("你缓过气来，{} 秒里没有什么来碰你。", kSpared));
    }
    client.Send(PlayerReliveAck{request.relive_type, ERR_OK});
    if (request.relive_type == InTown)
        return ReturnToTown(client);
    TellHere(client, LookOf(client));
    TellHealth(client);
}

void OnLives(GameServer& server)
{
    constexpr int kRecovery = 3000; // milliseconds
    Suffer(server);
    const auto isDue = [](int64_t& at) { return at != 0 && Now() >= at && std::exchange(at, 0); };
    for (const auto& client : server.Clients()) {
        if (!client->IsInWorld())
            continue;
        Fighter& fighter = client->Get<Fighter>();
        const PlayerAppearNtf64& look = client->Get<Visitor>().look;
        if (isDue(fighter.fallsAt))
            TellHere(*client, fighter.death);
        if (isDue(fighter.goesHomeAt) && look.hp > 0) // he may have fallen since
            ReturnToTown(*client);
        if (Now() < fighter.recoversAt)
            continue;
        fighter.recoversAt = Now() + kRecovery;
        if (look.hp > 0 && (look.hp < look.max_hp || look.mp < look.max_mp))
            Heal(*client, 1 + look.max_hp / 40, 2 + look.max_mp / 20);
    }
}

// Everybody sees how the charm is lit; then he is gone.
void LeadHome(Client& client, const SkillDB& skill)
{
    const PlayerAppearNtf64& look = client.Get<Visitor>().look;
    SpellNtf told;
    told.actor = look.player_guid;
    told.id = skill.Id;
    told.target_x = u16(look.dst_x);
    told.target_y = u16(look.dst_y);
    TellHere(client, told);
    client.Get<Fighter>().goesHomeAt = Now() + skill.ClientStiffCD;
}

const Enter s_fights{{
    .inWorld = {On(OnSpellGrid), On(OnSpellTarget), On(OnAttackMode), On(OnRelive)},
    .enters = TellAttackMode,
    .lives = OnLives,
}};

} // namespace

std::vector<BUFF_INFO> MarksOn(GameServer& server, uint64_t target)
{
    std::vector<BUFF_INFO> marks;
    for (const Pain& pain : server.Get<Pains>().list)
        if (pain.target == target && Now() < pain.endsAt)
            marks.push_back({pain.buff, 1, u32((pain.endsAt - Now() + 999) / 1000), pain.actor});
    return marks;
}

void OnDrink(Client& client, const ItemDB& potion)
{
    const SkillDB* const skill = SkillDBMgr::Instance().Get(potion.SkillId);
    if (potion.SubType == kLeadsHome)
        return skill ? LeadHome(client, *skill) : ReturnToTown(client);
    Heal(client, potion.HP, potion.MP);
}

void PutInState(Client& client, const BuffDB& state, int seconds)
{
    Mark(client, state, client.session->role, seconds * 1000, state.Att1 == role_hp_rec ? -int(state.AttValue1) : 0);
}

void OnBite(GameServer& server, const LivingMap::Bite& bite)
{
    Client* const client = Players::Find(server, bite.visitor);
    const MonsterDB* const row = MonsterDBMgr::Instance().Get(bite.kind);
    if (!client || !row)
        return;
    const Visitor& visitor = client->Get<Visitor>();
    const int force = Blows::Misses(int(row->Hit), visitor.dodge)
                          ? 0
                          : Blows::Roll({int(row->MinPhyAtk), int(row->MaxPhyAtk)}) *
                                Blows::Outmatches(*row, int(visitor.look.level));
    const int most = int(visitor.look.max_hp / 2); // nobody falls at one blow: he can still run
    Wound(*client, bite.creature, row->Name, Blows::kPlain, std::min(Blows::Through(force, visitor.defence), most));
}

} // namespace sample
